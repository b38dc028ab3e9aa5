/** Start-up, questions and notices, the keyboard on the screen. */
export const app = {
  'An unexpected error occurred. Your data is safe — try refreshing to continue.':
    'بياناتك محفوظة. حاول مرة ثانية أو أعد تحميل البرنامج.',
  'Barcode scan, bulk import, stock alerts': 'مسح الباركود، استيراد الأصناف دفعة واحدة، تنبيهات المخزون',
  'Coffee House': 'كوفي شوب',
  Confirm: 'تأكيد',
  'Could not reach the cashier machine. Check the Wi-Fi connection.':
    'تعذّر الوصول إلى جهاز الكاشير. تأكّد من اتصال الواي فاي.',
  'Device name': 'اسم الجهاز',
  'Device name (optional), e.g. Counter tablet': 'مثلاً: تابلت الكاونتر (اختياري)',
  'Discard changes?': 'ترك التعديلات؟',
  Dismiss: 'إخفاء الإشعار',
  Done: 'تم',
  'Enter key': 'مفتاح الإدخال',
  'Enter the 6-digit code shown on the main cashier machine.':
    'أدخل الرمز المكوّن من 6 أرقام الظاهر على جهاز الكاشير الرئيسي.',
  'Fast Food': 'وجبات سريعة',
  'General retail, inventory and barcodes': 'محل تجاري عام، مخزون وباركود',
  'Hide keyboard': 'إخفاء لوحة المفاتيح',
  'Invalid or expired code. Generate a new one on the main machine.':
    'الرمز غير صحيح أو انتهت صلاحيته. أنشئ رمزاً جديداً من الجهاز الرئيسي.',
  Leave: 'خروج بدون حفظ',
  Letters: 'الأحرف',
  'Network error occurred': 'انقطع الاتصال. تحقّق من الشبكة وحاول مرة ثانية.',
  Numbers: 'الأرقام',
  'On the main cashier machine open Admin → Tablet Devices, generate a pairing code, then enter it here.':
    'من جهاز الكاشير الرئيسي افتح الإدارة ← أجهزة التابلت، وأنشئ رمز ربط، ثم أدخله هنا.',
  'Open tables, kitchen flow, channels': 'طاولات مفتوحة، شغل المطبخ، قنوات البيع',
  'Open the shift from the main cashier machine — this tablet will join automatically.':
    'افتح الوردية من جهاز الكاشير الرئيسي، وسينضم هذا التابلت تلقائياً.',
  Pair: 'ربط',
  'Pair this tablet': 'ربط هذا التابلت',
  'Pairing code': 'رمز الربط',
  'Pairing happens once — the tablet stays trusted until the manager revokes it.':
    'الربط مرة واحدة فقط، ويبقى التابلت معتمداً حتى يلغيه المدير.',
  'Please confirm': 'يرجى التأكيد',
  'Quick service, add-ons, delivery apps': 'خدمة سريعة، إضافات، تطبيقات التوصيل',
  'Reload App': 'إعادة تحميل البرنامج',
  'Request failed.': 'لم ينجح الطلب. حاول مرة ثانية.',
  'Restaurant (dine-in)': 'مطعم (صالة)',
  'Retail store': 'محل تجاري',
  'Something went wrong': 'صار خطأ',
  Space: 'مسافة',
  Supermarket: 'سوبرماركت',
  'Switch language': 'تغيير اللغة',
  "The shop's settings cannot be read": 'تعذّر قراءة إعدادات المحل',
  'This screen hit an error. The rest of the panel still works.':
    'المشكلة في هذه الشاشة فقط، وباقي البرنامج شغّال.',
  'This screen keeps trying and opens by itself. If it takes long, restart the program.':
    'الشاشة تحاول وحدها وستفتح تلقائياً. إذا طوّلت، أعد تشغيل البرنامج.',
  'Tile menu, options, regulars on credit': 'قائمة بالصور، إضافات، زبائن دائمون على الحساب',
  'Too many attempts. Wait a few minutes and try again.': 'محاولات كثيرة. انتظر بضع دقائق وحاول مرة ثانية.',
  'Try Again': 'حاول مرة ثانية',
  'Unknown error': 'خطأ غير معروف',
  'Waiting for the shift to open': 'بانتظار فتح الوردية',
  'You have unsaved changes. Leave anyway?': 'في تعديلات ما انحفظت. تريد الخروج بدون حفظ؟',
  backspace: 'حذف',
  shift: 'أحرف كبيرة',
};
