export const frame = {
  'Scope: all branches': 'النطاق: كل الفروع',
  'This report compares branches, so it needs the full scope.':
    'هذا التقرير يقارن بين الفروع، فيحتاج إلى عرضها كلها.',
  'Show all branches': 'عرض كل الفروع',
  'No data for this period': 'لا بيانات لهذه الفترة',
  'Try a wider period, or clear the branch filter.': 'جرّب فترة أطول، أو ألغِ تحديد الفرع.',
  'Print or save as PDF': 'طباعة أو حفظ بصيغة PDF',
  'Print / PDF': 'طباعة / PDF',
  Pinned: 'مثبّت',
  Pin: 'تثبيت',
};
