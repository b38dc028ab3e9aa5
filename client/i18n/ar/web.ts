export const web = {
  'Branch Prices': 'أسعار الفروع',
  'Search products…': 'ابحث عن منتج…',
  'No products match your search.': 'لا توجد منتجات تطابق بحثك.',
  Role: 'الوظيفة',
  'Sign-in accounts': 'حسابات الدخول',
  Accountant: 'محاسب',
  'Stock controller': 'مسؤول مخزون',
  'Manager|role': 'مدير',
  'Cashier|role': 'كاشير',
};
