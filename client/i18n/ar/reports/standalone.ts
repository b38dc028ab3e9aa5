export const standalone = {
  'Refresh now': 'تحديث الآن',
  'This Week': 'هذا الأسبوع',
  'This Month': 'هذا الشهر',
};
