export const tillReturns = {
  'Give it back ({method}), or keep it for an exchange paid the same way.':
    'أعِده للزبون ({method})، أو أبقِه لاستبدال يُدفع بالطريقة نفسها.',
  'Taken off what the customer owes. Nothing is paid out.': 'خُصم من دَين الزبون. لا يُدفع شيء من الدرج.',
  'The offers and discounts of the bill are shared among all its items.':
    'عروض الفاتورة وخصوماتها موزَّعة على كل أصنافها.',
  'No connection to the e-invoicing service.': 'لا يوجد اتصال بنظام الفوترة الوطني.',
  'Request timed out.': 'انتهت المهلة دون ردّ.',
  'The connection broke before the answer came.': 'انقطع الاتصال قبل وصول الرد.',
  'The customer owes less than that: {amount} stays on their account as credit.':
    'دَين الزبون أقل من ذلك: يبقى {amount} رصيداً له في حسابه.',
};
