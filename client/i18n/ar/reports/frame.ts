export const frame = {
  'Scope: all branches': 'النطاق: كل الفروع',
  'This report compares branches, so it needs the full scope.':
    'هذا التقرير يقارن بين الفروع، فيحتاج إلى عرضها كلها.',
  'Show all branches': 'عرض كل الفروع',
  'Could not load this report.': 'تعذّر تحميل هذا التقرير.',
  'No data for this period': 'لا بيانات لهذه الفترة',
  'Try a wider period, or clear the branch filter.': 'جرّب فترة أطول، أو ألغِ تحديد الفرع.',
  'Print or save as PDF': 'طباعة أو حفظ بصيغة PDF',
  'Print / PDF': 'طباعة / PDF',
  'Unpin from the sidebar': 'إزالة من القائمة الجانبية',
  'Pin to the sidebar': 'تثبيت في القائمة الجانبية',
  Pinned: 'مثبّت',
  Pin: 'تثبيت',
};
