export const options = {
  'Free of charge': 'مجاناً',
  'Could not save the setting.': 'تعذّر حفظ الإعداد.',
  'Product Options': 'خيارات المنتجات',
  'Saving...': 'جارٍ الحفظ…',
  Required: 'مطلوب',
  'No options yet.': 'لا توجد خيارات بعد.',
};
