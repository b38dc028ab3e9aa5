export const promotions = {
  'Saving...': 'جارٍ الحفظ…',
  Promotions: 'العروض',
  'Failed to delete': 'تعذّر الحذف',
  Coupon: 'كوبون',
  Disabled: 'معطّل',
  Sun: 'أحد',
  Mon: 'اثنين',
  Tue: 'ثلاثاء',
  Wed: 'أربعاء',
  Thu: 'خميس',
  Fri: 'جمعة',
  Sat: 'سبت',
};
