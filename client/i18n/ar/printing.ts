export const printing = {
  'Cancel notice failed — check printer "{printer}".': 'لم يُطبع إشعار الإلغاء — افحص الطابعة «{printer}».',
  'Channel "{channel}" is set to skip kitchen tickets, so none were printed. Enable "Kitchen ticket" for it in Sales Channels if this is unintended.':
    'القناة «{channel}» لا تطبع أوراق المطبخ، فلم تُطبع أي ورقة. إذا لم يكن هذا مقصوداً فعّل «ورقة المطبخ» لها في قنوات البيع.',
  'Kitchen ticket failed for {dept} — check printer "{printer}".':
    'لم تُطبع ورقة المطبخ لقسم {dept} — افحص الطابعة «{printer}».',
  'Kitchen ticket for {dept} was skipped: its printer "{printer}" is the Windows default the receipt also prints to. Pick the cashier printer explicitly in Printing Settings to separate them.':
    'لم تُطبع ورقة المطبخ لقسم {dept}: طابعته «{printer}» هي طابعة ويندوز الافتراضية التي تُطبع عليها الفاتورة أيضاً. اختر طابعة الكاشير في إعدادات الطباعة لفصلهما.',
  'Kitchen tickets are off for this channel': 'أوراق المطبخ موقوفة لهذه القناة',
  'No receipt printer is set up on this device — open Devices & Printers.':
    'لا توجد طابعة فواتير على هذا الجهاز — افتح «الأجهزة والطابعات».',
  'Printing problem': 'مشكلة في الطباعة',
  'Receipt printing failed — check printer "{printer}".': 'لم تُطبع الفاتورة — افحص الطابعة «{printer}».',
  'The receipt could not be drawn. Load the page again.': 'تعذّر تجهيز الفاتورة للطباعة. أعد تحميل الصفحة.',
  'Pickup {time}': 'استلام {time}',
};
