/** What an owner may type when looking for a screen, beside its name. */
export const PALETTE_KEYWORDS: Record<string, string> = {
  '/admin': 'اليوم يوم العمل مبيعات اليوم مفتوح مغلق وردية مباشر today business day live open closed',
  '/admin/overview': 'لوحة ملخص مبيعات ربح فترة أسبوع شهر dashboard summary overview profit week month',
  '/admin/settings':
    'ضريبة ضريبة المبيعات بدل خدمة خدمة اسم المحل عنوان هاتف شعار لوجو فاتورة الفاتورة تذييل جوفوترة فوترة وطنية لغة خيارات المنتجات tax vat service charge receipt logo name address phone jofotara invoice language',
  '/admin/printing': 'طابعة طباعة مطبخ تذكرة درج كاشير printer print kitchen ticket drawer',
  '/admin/cashiers':
    'كاشير موظف موظفين رمز رقم سري pin دخول مدير موافقة صلاحيات cashier employee staff manager approval',
  '/admin/device-profiles':
    'بروفايل بروفايلات جهاز أجهزة شاشة شاشات تخصيص مزامنة ساعة تبويب قفل device profile screen layout sync clock lock',
  '/admin/tips': 'إكرامية إكراميات تيب بقشيش نادل كاشير tips tip gratuity waiter',
  '/admin/team': 'حساب دخول بريد ايميل محاسب مدير account email login accountant',
  '/admin/products': 'منتج منتجات صنف أصناف سعر أسعار مادة باركود تكلفة product item price barcode cost menu',
  '/admin/categories': 'فئة فئات قسم أقسام تصنيف category categories department',
  '/admin/modifiers': 'خيارات إضافات أحجام حجم بدون زيادة options add-ons modifiers sizes extras',
  '/admin/tables': 'طاولة طاولات صالة صالات table tables hall zone dine-in',
  '/admin/orders':
    'طلب طلبات فاتورة فواتير إعادة طباعة مرتجع إلغاء order orders invoice reprint return void refund',
  '/admin/costs': 'مصروف مصاريف مصروفات إيجار رواتب كهرباء expense expenses rent salary bills',
  '/admin/purchases': 'مشتريات شراء فاتورة مورد purchase purchases supplier invoice',
  '/admin/suppliers': 'مورد موردين supplier suppliers vendor',
  '/admin/customers': 'زبون زبائن عميل عملاء دين ديون ذمم customer customers debt credit',
  '/admin/inventory': 'مخزون مواد خام كمية stock inventory materials quantity',
  '/admin/stocktake': 'جرد تالف هدر stocktake count waste',
  '/admin/labels': 'ملصق ملصقات باركود طباعة باركود label labels barcode sticker',
  '/admin/sales-channels': 'قناة قنوات طلبات توصيل تطبيق channel channels delivery talabat careem',
  '/admin/promotions': 'عرض عروض خصم خصومات promotion offer discount',
  '/admin/digital-menu': 'منيو قائمة qr كيو ار رمز menu qr code',
  '/admin/branches': 'فرع فروع موقع مستودع branch branches location warehouse',
  '/admin/kds-access': 'شاشة المطبخ مطبخ kitchen display kds',
  '/admin/waiter-access': 'نادل ويتر تابلت waiter tablet',
  '/admin/alerts': 'تنبيه تنبيهات تلغرام إشعار alert alerts telegram notification',
  '/admin/audit': 'سجل تدقيق من عدّل audit log history',
  '/admin/backup': 'نسخ احتياطي نسخة استرجاع backup restore',
};
