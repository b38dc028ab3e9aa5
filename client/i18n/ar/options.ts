export const options = {
  'Out of stock': 'نفد',
  'Enter the price (JOD)': 'أدخل السعر (دينار)',
  Save: 'حفظ',
  'Add to Cart': 'أضف إلى السلة',
  Required: 'مطلوب',
  'Free of charge': 'مجاناً',
  'No options yet.': 'لا توجد خيارات بعد.',
  'Choose by category': 'اختر حسب النوع',
  Quantity: 'الكمية',
  'Only whole ones are sold. The quantity stays {n}.': 'يُباع بالحبة الكاملة فقط، فبقيت الكمية {n}.',
};
