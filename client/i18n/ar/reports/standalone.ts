export const standalone = {
  Custom: 'مخصّص',
  'Could not load this report.': 'تعذّر تحميل هذا التقرير.',
  'Refresh now': 'تحديث الآن',
  '{n}d': ['يوم واحد', 'يومان', '{n} أيام', '{n} يوماً'],
  'This Week': 'هذا الأسبوع',
  'This Month': 'هذا الشهر',
};
