export const stock = {
  Stock: 'المخزون',
  'Low Stock': 'نواقص المخزون',
  '{n} items': ['صنف واحد', 'صنفان', '{n} أصناف', '{n} صنفاً'],
  'Unit cost': 'كلفة الوحدة',
  'Failed to delete': 'تعذّر الحذف',
  Manufacturing: 'التصنيع',
  '• {name}: needed {needed} {unit}, left {available} {unit}':
    '• {name}: المطلوب {needed} {unit}، الموجود {available} {unit}',
  'Stocktake & Waste': 'الجرد والهدر',
  'Failed to cancel.': 'تعذّر الإلغاء.',
};
