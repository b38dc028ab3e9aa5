export const catalogue = {
  'Sales Summary': 'ملخّص المبيعات',
  'Revenue, orders, average ticket and growth vs the previous period, plus the peak-hours heatmap.':
    'الإيراد والطلبات ومتوسط الفاتورة والنمو عن الفترة السابقة، مع خريطة ساعات الذروة.',
  'Each business day with its shifts, its sales and how its drawers were counted.':
    'كل يوم عمل بوردياته ومبيعاته وجرد درجه.',
  'Monthly Business Days': 'أيام العمل الشهرية',
  'Every business day of a month in one place: each day’s report, the cash paid in and out on it, and an Excel export.':
    'كل أيام عمل الشهر في مكان واحد: تقرير كل يوم وإيداعاته وسحوباته، مع تصدير Excel.',
  'The cash that came into the drawer and left it, and what was over or short.':
    'الكاش الذي دخل الدرج وخرج منه، والزيادة والعجز.',
  'Profit Summary': 'ملخّص الأرباح',
  'What is left of the sales after tax, the cost of goods and running costs.':
    'ما يبقى من المبيعات بعد الضريبة وتكلفة البضاعة والمصاريف.',
  'Profit by Invoice': 'الربح حسب الفاتورة',
  'What each invoice earned, down to the cost and profit of its lines.':
    'ربح كل فاتورة، حتى تكلفة كل سطر فيها وربحه.',
  'Profit by Product': 'الربح حسب المنتج',
  'Which products earn the most, and which sell at a thin margin or a loss.':
    'أي المنتجات يربّح أكثر، وأيها يُباع بهامش ضعيف أو بخسارة.',
  'Profit by Category': 'الربح حسب الفئة',
  'Sales, cost and margin of every category, side by side.': 'مبيعات كل فئة وتكلفتها وهامشها جنباً إلى جنب.',
  'Sales by Product': 'المبيعات حسب المنتج',
  'How many of each product were sold, and what they brought in.': 'كم بيع من كل منتج، وكم أدخل.',
  'Which parts of the menu carry the sales, and by what share.': 'أي الفئات تحمل المبيعات، وبأي حصة.',
  'Sales by Modifiers': 'المبيعات حسب الخيارات',
  'Which options and add-ons actually sell. Sizes and variants count as options.':
    'أي الخيارات والإضافات تُباع فعلاً. الأحجام والأنواع تُحسب خيارات.',
  'Sales by Payment Method': 'المبيعات حسب طريقة الدفع',
  'Cash vs card vs wallet vs credit, split correctly across mixed-payment orders.':
    'نقدي وبطاقة ومحفظة وآجل، مع توزيع الطلبات المدفوعة بأكثر من طريقة.',
  'Dine-in, takeaway and delivery: how the sales divide between them.':
    'صالة وسفري وتوصيل: كيف تتوزّع المبيعات بينها.',
  'Sales by Channel': 'المبيعات حسب القناة',
  'What the shop sells itself and what each delivery platform brings.':
    'ما يبيعه المحل بنفسه وما تجلبه كل منصة توصيل.',
  'Sales by Tax': 'المبيعات والضريبة',
  'Gross, net and tax collected for the period, at the configured rate.':
    'الإجمالي والصافي والضريبة المحصّلة في الفترة، بالنسبة المعتمدة.',
  'Tax collected on sales less tax paid on purchases: what is due for the period.':
    'ضريبة المبيعات ناقص ضريبة المشتريات: المستحق عن الفترة.',
  'Accounting Export': 'التصدير المحاسبي',
  'The period’s books as one workbook to hand to your accountant.': 'دفاتر الفترة في ملف واحد تسلّمه للمحاسب.',
  'Sales by Branch': 'المبيعات حسب الفرع',
  'Compare branches side by side. Needs the branch filter set to All branches.':
    'قارن الفروع جنباً إلى جنب. اختر «كل الفروع» أولاً.',
  'Orders Log': 'سجل الطلبات',
  'Every order with its lines and payments, to find, reprint or correct.':
    'كل طلب بأصنافه ودفعاته، للبحث وإعادة الطباعة والتصحيح.',
  'Orders, sales and the average ticket of everyone who works a till.':
    'الطلبات والمبيعات ومتوسط الفاتورة لكل كاشير.',
  'Work Hours & Shifts': 'ساعات العمل والورديات',
  'Who worked which shifts, for how long, and what they sold an hour.':
    'من عمل في أي وردية، وكم ساعة، وكم باع في الساعة.',
  'Drawer Settlement': 'تسوية الدرج',
  'What each cashier’s drawer should have held against what was counted.':
    'المتوقع في درج كل كاشير مقابل المعدود.',
  'Discounts, Voids & Refunds by Employee': 'الخصومات والإلغاءات والمرتجعات حسب الموظف',
  'Who gives discounts, voids orders and pays refunds, and how much.': 'من يخصم ويلغي ويرجّع، وبكم.',
  'Employees & Payroll': 'الموظفون والرواتب',
  'Salaries, advances and deductions of the month for each employee.': 'رواتب الشهر وسلفه وحسوماته لكل موظف.',
  'Peak Hours Map': 'خريطة ساعات الذروة',
  'The week hour by hour: when the shop is full and when it is quiet.':
    'الأسبوع ساعة بساعة: متى يزدحم المحل ومتى يهدأ.',
  'Sales by Day': 'المبيعات حسب اليوم',
  'Orders and sales of each day of the period, one after another.':
    'طلبات كل يوم في الفترة ومبيعاته، يوماً بيوم.',
  'Sales by Hour': 'المبيعات حسب الساعة',
  'Which hours of the day earn, in your shop local time rather than UTC.':
    'أي ساعات اليوم تبيع أكثر، بتوقيت محلك.',
  'Sales by Day of Week': 'المبيعات حسب يوم الأسبوع',
  'Sunday through Saturday: the weekly rhythm behind your staffing plan.':
    'من الأحد إلى السبت: إيقاع الأسبوع الذي تبني عليه الدوام.',
  'Sales by Day Part': 'المبيعات حسب فترة اليوم',
  'From the morning to late at night: which part of the day sells.':
    'من الصباح إلى آخر الليل: أي فترة تبيع أكثر.',
  'Revenue Leakage': 'تسرّب الإيراد',
  'Discounts, voids, returns and waste together, as a share of the sales.':
    'الخصومات والإلغاءات والمرتجعات والهدر معاً، كنسبة من المبيعات.',
  'What was given away by hand and by offers, and on which orders.': 'ما خُصم يدوياً وبالعروض، وعلى أي طلبات.',
  'Voided Orders': 'الطلبات الملغاة',
  'Every cancelled order: what it was worth, who cancelled it and why.':
    'كل طلب ملغى: قيمته ومن ألغاه ولماذا.',
  'What came back, what was refunded for it, and for what reasons.':
    'ما رجع من بضاعة، وكم رُدّ عنه، وما الأسباب.',
  'Waste & Write-offs': 'الهدر والتالف',
  'Stock written off as waste, damage or expiry, costed at average cost.':
    'المخزون المشطوب هدراً أو تلفاً أو لانتهاء صلاحيته، بمتوسط التكلفة.',
  'Top Customers': 'أفضل الزبائن',
  'Who spends the most, how often they come, and when they last did.':
    'من يشتري أكثر، وكم مرة يأتي، ومتى كانت آخر زيارة.',
  'New vs Returning': 'الزبائن الجدد والعائدون',
  'How much of the sales comes from new customers and from regulars.':
    'كم من المبيعات من زبائن جدد وكم من زبائن دائمين.',
  'Receivables Ageing': 'أعمار الذمم',
  'What each customer still owes, split by how long the debt has been outstanding.':
    'ما بقي على كل زبون، مقسّماً حسب عمر الدين.',
  'Table Turnover': 'دوران الطاولات',
  'How often each table is taken, for how long, and what it earns.':
    'كم مرة تُشغل كل طاولة، وكم تطول الجلسة، وكم تُدخل.',
  'Waiter Performance': 'أداء كل نادل',
  'The tables, the sales and the average bill of each waiter.': 'طاولات كل نادل ومبيعاته ومتوسط فاتورته.',
  'Table Moves': 'تنقّلات الطاولات',
  'Orders and single dishes that changed tables, and who moved them.':
    'الطلبات والأصناف المفردة التي انتقلت من طاولة إلى أخرى، ومن نقلها.',
  'Branches & Devices': 'الفروع والأجهزة',
  'Every till of every branch: when it last synced and what still waits on it.':
    'كل جهاز في كل فرع: آخر مزامنة له وما ينتظر عليه.',
  'The stock at a glance: its value, what runs low and what does not move.':
    'المخزون بنظرة واحدة: قيمته وما قارب على النفاد وما لا يتحرك.',
  'Which dishes are both popular and profitable, and which are neither.':
    'أي الأطباق مطلوب ومربح معاً، وأيها لا هذا ولا ذاك.',
  'How fast each item is used up, and which ones sit on the shelf.':
    'بأي سرعة تُستهلك كل مادة، وأيها راكد على الرف.',
  'How much of each material was used in the period, and what it cost.':
    'كم استُهلك من كل مادة في الفترة، وكم كلّف.',
  'What each production run gave against what its recipe expects.':
    'ناتج كل عملية تصنيع مقابل المتوقع في وصفتها.',
  'How many days the stock will last at the pace it is being used.':
    'لكم يوم يكفي المخزون على وتيرة الاستهلاك الحالية.',
  'What the stock on hand is worth at weighted-average cost.': 'قيمة المخزون الموجود بمتوسط التكلفة المرجّح.',
  'Price comparison across suppliers for the same item, over time.':
    'بكم باعك كل مورّد المادة، وكيف تغيّر السعر.',
  'Cost Analysis': 'المصاريف والتكاليف',
  'The month’s purchases and running costs, held against its sales.': 'مشتريات الشهر ومصاريفه مقابل مبيعاته.',
  'How much of every item lies in each branch and each warehouse.': 'كم يوجد من كل مادة في كل فرع ومستودع.',
  'Every correction of stock by hand, with its reason and its worth.':
    'كل تعديل يدوي على المخزون، بسببه وقيمته.',
  'Loss by Location': 'الفاقد حسب الموقع',
  'What each location loses and why, against the previous period of the same length.':
    'ما يفقده كل موقع ولماذا، مقارنة بالفترة السابقة بنفس الطول.',
  'What was shipped between locations, and what really arrived.': 'ما شُحن بين المواقع، وما وصل فعلاً.',
  'Branches, tills and their last contact': 'الفروع والكاشيرات وآخر اتصال لكل منها',
  'Devices & Sync': 'الأجهزة والمزامنة',
  'Dine-in turnover and waiter performance': 'حركة الطاولات وأداء كل نادل',
  'Discounts & Loss': 'الخصومات والخسائر',
  'Inventory Insights': 'تحليل المخزون',
  'Performance and accountability per employee': 'أداء كل موظف وفروق درجه',
  'Revenue broken down by every dimension': 'المبيعات مفصّلة من كل زاوية',
  Staff: 'الموظفون',
  'Stock value, movement and profitability': 'قيمة المخزون وحركته وربحه',
  'Table Service': 'خدمة الطاولات',
  'The whole shop at a glance': 'المحل كله بنظرة واحدة',
  'Time|reports': 'الأوقات',
  'What you actually earn, after cost and tax': 'ربحك الفعلي بعد التكلفة والضريبة',
  'When the money actually comes in': 'متى يدخل المال فعلاً',
  'Where revenue leaks out': 'أين يضيع الإيراد',
  'Who buys, how often, and what they owe': 'من يشتري، وكم مرة، وكم عليه',
};
