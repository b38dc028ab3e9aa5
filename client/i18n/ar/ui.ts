/** The kit's own words. */
export const ui = {
  'Could not load this.': 'تعذّر التحميل.',
  'Fill this in': 'هذه الخانة مطلوبة',
  JOD: 'دينار',
  'Loading…': 'جارٍ التحميل…',
  'No less than {n}': 'لا يقل عن {n}',
  'No more than {n}': 'لا يزيد على {n}',
  'The smallest coin is one fils: 0.001': 'أصغر مبلغ هو فلس واحد: 0.001',
  'This is not a number': 'هذا ليس رقماً',
  'Write it with a point: {example}': 'اكتبه بالنقطة: {example}',
};
