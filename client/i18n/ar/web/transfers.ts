export const transfers = {
  'Stock transfers are available in Tavlin Web only.': 'تحويلات المخزون متاحة في Tavlin Web فقط.',
  'Move stock from one location to another. The value moves with it — nothing is bought or sold, so no expense and no cash movement is recorded.':
    'انقل البضاعة من موقع إلى آخر وتنتقل قيمتها معها — لا بيع ولا شراء، فلا يُسجَّل مصروف ولا حركة نقدية.',
  'You need at least two stock-holding locations before anything can be transferred. Add a warehouse from the Locations screen.':
    'التحويل يحتاج إلى موقعين للمخزون على الأقل. أضف مستودعاً من شاشة المواقع.',

  'Send stock': 'إرسال بضاعة',
  'Request stock': 'طلب بضاعة',
  'You are moving stock out of a location you control.': 'أنت تُخرج بضاعة من موقع تديره.',
  'You are asking another location to send you stock. It becomes a request the source approves before anything moves.':
    'أنت تطلب بضاعة من موقع آخر. لا يتحرك شيء قبل أن يوافق المصدر على الطلب.',
  'Ask this location': 'اطلب من',
  'Deliver to': 'التسليم إلى',
  'Choose a destination': 'اختر الوجهة',
  'Not listed: {names}. Goods there are booked on the shop’s own computer.':
    'غير مدرج هنا: {names}. البضاعة هناك تُسجَّل على جهاز المحل نفسه.',
  'Not listed: {names}. A separate shop books its own goods.':
    'غير مدرج هنا: {names}. المحل المنفصل يسجّل بضاعته عنده.',
  'How it moves': 'طريقة النقل',
  'Arrives immediately': 'تصل فوراً',
  'Travels, then is received': 'تُنقَل ثم تُستلَم',
  'The goods leave and arrive in one step. Use this when the destination is next door.':
    'تخرج البضاعة وتصل بخطوة واحدة. استعملها عندما تكون الوجهة مجاورة.',
  'The goods sit in an “in transit” holding while they travel, and are counted in when they arrive. Anything that never turns up is written off as a loss.':
    'تبقى البضاعة «في الطريق» أثناء نقلها وتُعدّ عند وصولها. ما لا يصل يُشطَب خسارةً.',
  'You are working in another location. Request the stock, or switch to the source to send it.':
    'أنت تعمل في موقع آخر. اطلب البضاعة، أو انتقل إلى الموقع المصدر لترسلها.',
  'Suggest a refill': 'اقترح النواقص',
  Available: 'المتوفر',
  'More than is available': 'أكثر من المتوفر',
  'One or more lines ask for more than the source has. The transfer will be refused when you send it.':
    'بعض الكميات أكبر من المتوفر في المصدر. سيُرفض التحويل عند إرساله.',
  'Create draft': 'إنشاء مسودّة',
  'Send request': 'إرسال الطلب',
  'Request {ref} sent to the source location.': 'أُرسل الطلب {ref} إلى الموقع المصدر.',
  'Transfer {ref} created as a draft.': 'أُنشئ التحويل {ref} كمسودّة.',
  'Choose two different locations first.': 'اختر موقعين مختلفين أولاً.',
  'This session can only see one of the two locations, so the suggestion is incomplete. Switch to “All locations” for the full picture.':
    'ترى الآن موقعاً واحداً من الاثنين، فالاقتراح ناقص. انتقل إلى «كل المواقع» لترى الصورة كاملة.',
  'Nothing is below its par level at the destination.': 'لا يوجد في الوجهة صنف تحت مستواه المستهدف.',
  'The source has none of what the destination lacks.': 'لا يتوفر في المصدر شيء مما ينقص الوجهة.',

  'Open requests, totalled': 'مجموع الطلبات المفتوحة',
  Asked: 'المطلوب',
  'Short by': 'النقص',
  Requests: 'الطلبات',
  '“Requests · locations” counts the open documents and how many different locations are asking.':
    '«الطلبات · المواقع»: عدد الطلبات المفتوحة، ثم عدد المواقع التي تطلب.',

  'No transfers yet.': 'لا توجد تحويلات بعد.',
  'In progress': 'قيد التنفيذ',
  Completed: 'مكتمل',
  'From and to': 'المصدر والوجهة',
  'Draft|transfer': 'مسودّة',
  'Requested|transfer': 'مطلوب',
  'Approved|transfer': 'معتمَد',
  'In transit|transfer': 'في الطريق',
  'Partially received|transfer': 'استلام جزئي',
  'Received|transfer': 'مُستلَم',
  'Closed|transfer': 'مُقفَل بفرق',
  'Cancelled|transfer': 'مُلغَى',
  'Rejected|transfer': 'مرفوض',

  'Sent|quantity': 'المُرسَل',
  'Received|quantity': 'المُستلَم',
  'Send as a request': 'إرسال كطلب',
  'Request sent.': 'أُرسل الطلب.',
  Approve: 'موافقة',
  'Request approved — it can now be sent.': 'اعتُمد الطلب — يمكن إرسال البضاعة الآن.',
  Reject: 'رفض',
  'Request rejected.': 'رُفض الطلب.',
  Send: 'إرسال',
  'Send and receive': 'إرسال واستلام',
  'Transfer sent.': 'أُرسل التحويل.',
  'Transfer cancelled.': 'أُلغي التحويل.',
  'Receive everything': 'استلام الكل',
  'Receive the amounts above': 'استلام الكميات أعلاه',
  'Enter a received quantity for at least one line.': 'أدخل الكمية المستلَمة لصنف واحد على الأقل.',
  'Receipt recorded.': 'سُجّل الاستلام.',
  'Now on sale at the destination: {n}': 'أصناف صارت معروضة للبيع في الوجهة: {n}',
  'Close short': 'إقفال بنقص',
  'Close with a variance?': 'إقفال بفرق؟',
  'Close this transfer short? Whatever is still in transit is written off as a loss and will appear in the loss report.':
    'إقفال هذا التحويل بنقص؟ كل ما بقي في الطريق يُشطَب خسارةً ويظهر في تقرير الخسائر.',
  'Enter a positive quantity.': 'أدخل كمية أكبر من صفر.',
  'The amounts above are received first.': 'تُستلم الكميات أعلاه أولاً.',
  'Written off: {goods}': 'يُشطَب: {goods}',
  'Transfer closed and the shortfall written off.': 'أُقفل التحويل وشُطب النقص.',

  'Could not load transfers.': 'تعذّر تحميل التحويلات.',
  'Could not load the transfer.': 'تعذّر تحميل التحويل.',
  'Could not create the transfer.': 'تعذّر إنشاء التحويل.',
  'Could not send the request.': 'تعذّر إرسال الطلب.',
  'Could not approve the request.': 'تعذّر اعتماد الطلب.',
  'Could not reject the request.': 'تعذّر رفض الطلب.',
  'Could not ship the transfer.': 'تعذّر إرسال التحويل.',
  'Could not receive the transfer.': 'تعذّر استلام التحويل.',
  'Could not close the transfer.': 'تعذّر إقفال التحويل.',
  'Could not cancel the transfer.': 'تعذّر إلغاء التحويل.',
  'Could not summarise the open requests.': 'تعذّر جمع الطلبات المفتوحة.',
  'Could not build a suggestion.': 'تعذّر إعداد الاقتراح.',
  'Could not update the transfer.': 'تعذّر تحديث التحويل.',

  'A branch request is filed by the branch receiving the goods.': 'طلب البضاعة يقدّمه الفرع الذي سيستلمها.',
  'Only the branch receiving the goods can send this request.':
    'لا يرسل هذا الطلب إلا الفرع الذي سيستلم البضاعة.',
  'Only the location being asked for the goods can approve this request.':
    'لا يعتمد هذا الطلب إلا الموقع المطلوبة منه البضاعة.',
  'Only the location being asked for the goods can reject this request.':
    'لا يرفض هذا الطلب إلا الموقع المطلوبة منه البضاعة.',
  'Only the location that holds the goods can send them.': 'لا يرسل البضاعة إلا الموقع الذي توجد فيه.',
  'Only the destination can receive the goods.': 'لا يستلم البضاعة إلا الموقع المرسَلة إليه.',
  'Transfer not found.': 'التحويل غير موجود.',
  'This transfer has moved on, so that step is no longer possible.':
    'تغيّرت حالة هذا التحويل، فلم تعد هذه الخطوة ممكنة.',
  'The source does not hold enough stock.': 'المتوفر في المصدر لا يكفي.',
  'More was counted in than is still in transit.': 'الكمية المستلَمة أكبر مما بقي في الطريق.',
  'The destination is suspended and receives no stock.': 'الوجهة موقوفة ولا تستلم بضاعة.',
  'A separate shop has stock items of its own, so nothing is transferred to or from it.':
    'المحل المستقل له أصنافه الخاصة، فلا تحويل منه ولا إليه.',
  'One of these branches keeps its stock on the shop’s own computer.':
    'مخزون أحد هذين الفرعين يُسجَّل على جهاز المحل.',
};
