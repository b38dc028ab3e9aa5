export const tillCheckoutGivenUp = {
  'Order {no} is registered, though its cart was emptied: {total}': 'الطلب {no} مسجّل رغم تفريغ سلته: {total}',
};
