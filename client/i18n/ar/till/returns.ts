export const tillReturns = {
  '{price} each': '{price} للواحد',
  'All of {name} is chosen already.': 'كل ما بيع من {name} مختار للإرجاع.',
  '{name} was sold in several kinds. Choose the one that comes back.':
    'بيع {name} بأكثر من نوع. اختر النوع الراجع.',
  '{name} is not on this order.': '{name} ليس في هذا الطلب.',
  'Choose the order first, then scan what comes back.': 'اختر الطلب أولاً، ثم امسح الأصناف الراجعة.',
  'Finish the return first, then scan.': 'أنهِ الإرجاع أولاً، ثم امسح.',
  'Give it back ({method}), or keep it for an exchange paid the same way.':
    'أعِده للزبون ({method})، أو أبقِه لاستبدال يُدفع بالطريقة نفسها.',
  'Taken off what the customer owes. Nothing is paid out.': 'خُصم من دَين الزبون. لا يُدفع شيء من الدرج.',
  '{n} points paid a part of this order. A return does not give them back: that is done in Customers, under "Adjust points".':
    [
      'نقطة دفعت جزءاً من هذا الطلب. الإرجاع لا يعيدها: تُعاد من «الزبائن»، «تعديل النقاط».',
      'نقطتان دفعتا جزءاً من هذا الطلب. الإرجاع لا يعيدهما: تُعادان من «الزبائن»، «تعديل النقاط».',
      '{n} نقاط دفعت جزءاً من هذا الطلب. الإرجاع لا يعيدها: تُعاد من «الزبائن»، «تعديل النقاط».',
      '{n} نقطة دفعت جزءاً من هذا الطلب. الإرجاع لا يعيدها: تُعاد من «الزبائن»، «تعديل النقاط».',
    ],
  'The offers and discounts of the bill are shared among all its items.':
    'عروض الفاتورة وخصوماتها موزَّعة على كل أصنافها.',
  'No connection to the e-invoicing service.': 'لا يوجد اتصال بنظام الفوترة الوطني.',
  'Request timed out.': 'انتهت المهلة دون ردّ.',
  'The connection broke before the answer came.': 'انقطع الاتصال قبل وصول الرد.',
  'The customer owes less than that: {amount} stays on their account as credit.':
    'دَين الزبون أقل من ذلك: يبقى {amount} رصيداً له في حسابه.',
  'A previous return has a pending credit note.': 'مرتجع سابق لم يُرسل إشعاره الدائن بعد.',
  Cancelled: 'ملغى',
  'Confirm Return': 'تأكيد الإرجاع',
  'Could not book the return.': 'تعذّر تسجيل المرتجع.',
  'Test: not a tax invoice': 'اختبار: ليست فاتورة ضريبية',
  'Credit note filed with JoFotara. ({no})': 'أُرسل الإشعار الدائن إلى جوفوترة. ({no})',
  Day: 'اليوم',
  'Exchange — continue sale': 'استبدال — تابع البيع',
  'Fully returned': 'رجع كله',
  'Multiple matches — pick the day.': 'الرقم موجود في أكثر من يوم — اختر اليوم.',
  'Network error while booking the return.': 'انقطع الاتصال أثناء تسجيل المرتجع.',
  'No order found with this number.': 'لا يوجد طلب بهذا الرقم.',
  'No orders found for this period.': 'لا توجد طلبات في هذه الفترة.',
  'Nothing is paid out: it is deducted from what is owed for this order.':
    'لا يُدفع شيء: يُخصم المبلغ من ذمة هذا الطلب.',
  'Nothing is paid out: the meal goes back to the subscription once all of it is returned.':
    'لا يُدفع شيء: ترجع الوجبة إلى رصيد الاشتراك بعد إرجاع كل أصنافها.',
  'Nothing is paid out, and the meal is lost: its subscription has ended since.':
    'لا يُدفع شيء، والوجبة لن ترجع إلى المشترك: انتهى اشتراكها منذ ذلك الحين.',
  'Nothing is paid out: once all of it is returned, the meal goes back to its subscription, if that still runs.':
    'لا يُدفع شيء: بعد إرجاع كل أصنافها ترجع الوجبة إلى اشتراكها إن كان لا يزال سارياً.',
  'The subscription ends. Its price never went into the drawer, and is not paid back from it.':
    'ينتهي الاشتراك. ثمنه لم يدخل الدرج، فلا يُرجَّع منه.',
  'Nothing left to return on this order.': 'رجعت كل أصناف هذا الطلب.',
  'Partially returned': 'رجع جزء منه',
  'Receipt number': 'رقم الطلب',
  'Recent orders': 'الطلبات الأخيرة',
  'Refund amount': 'المبلغ المُرجع',
  'Counts in the report of the day, not in the cashier’s shift.': 'يُحسب في تقرير اليوم، لا في وردية الكاشير.',
  'Refund method': 'طريقة رد المبلغ',
  'Requires manager approval.': 'يحتاج إلى موافقة المدير.',
  'Resend credit note': 'أعد إرسال الإشعار',
  'Return completed.': 'تم الإرجاع.',
  'Return completed. Credit note filed with JoFotara. ({no})':
    'تم الإرجاع، وأُرسل الإشعار الدائن إلى جوفوترة. ({no})',
  'Return completed. Credit note pending — reopen this return screen to resend it.':
    'تم الإرجاع. لم يُرسل الإشعار الدائن بعد — افتح شاشة الإرجاع من جديد لإرساله.',
  'Return Items — {no}': 'إرجاع أصناف — {no}',
  'Return Receipt': 'فاتورة إرجاع',
  Returned: 'المُرجع',
  'Saving…': 'جارٍ الحفظ…',
  Search: 'بحث',
  Sold: 'المباع',
  'The credit note was not accepted yet.': 'لم يُقبل الإشعار الدائن بعد.',
  Today: 'اليوم',
  'Type the number that is on the receipt.': 'اكتب رقم الطلب المطبوع على الفاتورة.',
  Yesterday: 'أمس',
  "Will be deducted from the customer's account balance.": 'يُخصم المبلغ من دَين الزبون.',
};
