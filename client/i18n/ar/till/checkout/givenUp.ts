export const tillCheckoutGivenUp = {
  'Order {no} is registered, though its cart was emptied: {total}': 'الطلب {no} مسجّل رغم تفريغ سلته: {total}',
  'Order {no} is registered: a meal was taken from the plan of {name}.':
    'الطلب {no} مسجّل: خُصمت وجبة من اشتراك {name}.',
  'Order {no} is registered after all: a meal was taken from the plan of {name}. Void the order if the customer paid otherwise or has left.':
    'الطلب {no} سُجّل بعد كل شيء: خُصمت وجبة من اشتراك {name}. أبطل الطلب إذا دفع الزبون بطريقة أخرى أو غادر.',
  'The plan has paid for this order. Give back any money that you took for it.':
    'دُفع هذا الطلب من الاشتراك. أعِد أي مبلغ أخذته مقابله.',
  'No meal was taken from the plan of {name}.': 'لم تُخصم أي وجبة من اشتراك {name}.',
};
