export const catalog = {
  'Printing Settings': 'إعدادات الطباعة',
};
