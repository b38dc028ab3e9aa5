export const ordersBoard = {
  'Collect & settle': 'تحصيل وتسليم',
  'Add items': 'إضافة أصناف',
  'Print Bill': 'طباعة الحساب',
  'Hand over': 'تسليم',
  Pickup: 'استلام',
  Other: 'أخرى',
  'No open orders': 'لا طلبات مفتوحة',
  'Pending and in-progress orders will appear here.': 'تظهر هنا الطلبات المنتظرة والتي قيد التحضير.',
  'This order was closed on another device.': 'أُغلق هذا الطلب من جهاز آخر.',
  'This returns the order’s items to stock and marks it Cancelled.':
    'ستعود أصناف الطلب إلى المخزون ويُسجَّل ملغى.',
  'Cancel order?': 'إلغاء الطلب؟',
  'Cancel order': 'إلغاء الطلب',
};
