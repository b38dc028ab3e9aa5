export const reports = {
  'Cost of goods sold': 'تكلفة البضاعة',
  'Cash Drawer': 'درج النقد',
  'Scope: branch “{name}”': 'النطاق: فرع «{name}»',
  'In transit': 'في الطريق',
  '{n} orders': ['طلب واحد', 'طلبان', '{n} طلبات', '{n} طلباً'],
  '{n} refunds': ['مرتجع واحد', 'مرتجعان', '{n} مرتجعات', '{n} مرتجعاً'],
  'Day not found': 'اليوم غير موجود.',
  'Shift not found': 'الوردية غير موجودة.',
  'This drawer is closed already.': 'هذا الدرج مغلق من قبل.',
  'Invoice not found, or it was cancelled.': 'الفاتورة غير موجودة أو أُلغيت.',
  'Material not found': 'المادة غير موجودة.',
};
