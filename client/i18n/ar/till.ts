export const till = {
  'Cart is empty': 'السلة فارغة',
  'Clear|cart': 'تفريغ',
  'Clear the cart': 'تفريغ السلة',
  'Clearing a cart that has items needs a manager.': 'تفريغ سلة فيها أصناف يحتاج إلى المدير.',
  'Current Order': 'الطلب الحالي',
  Delivery: 'توصيل',
  'Dine-in': 'محلي',
  'Removed from cart': 'أُزيل من السلة',
  'Sales Channel': 'قناة البيع',
  'Switch & re-price': 'بدّل القناة والأسعار',
  'Switch sales channel?': 'تبديل قناة البيع؟',
  Takeaway: 'سفري',
  'Tap a product to add it': 'اضغط صنفاً لإضافته',
  'The items already in this order will be re-priced for the selected channel.':
    'ستتغيّر أسعار الأصناف الموجودة في الطلب إلى أسعار القناة المختارة.',
};
