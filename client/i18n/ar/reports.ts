export const reports = {
  'Sold on': 'يوم البيع',
  'Cost of goods sold': 'تكلفة البضاعة',
  'Cash Drawer': 'درج النقد',
  Branch: 'فرع',
  'Scope: branch “{name}”': 'النطاق: فرع «{name}»',
  'In transit': 'في الطريق',
  '{n} orders': ['طلب واحد', 'طلبان', '{n} طلبات', '{n} طلباً'],
  '{n} refunds': ['مرتجع واحد', 'مرتجعان', '{n} مرتجعات', '{n} مرتجعاً'],
};
