export const figures = {
  'No sales in this range': 'لا مبيعات في هذه الفترة',
  'Orders that were stored without a tax rate are calculated at the current one ({rate}%).':
    'الطلبات التي حُفظت بدون نسبة ضريبة محسوبة بالنسبة الحالية ({rate}%).',
  'Morning (5–12)': 'الصباح (5–12)',
  'Midday (12–17)': 'الظهيرة (12–17)',
  'Evening (17–22)': 'المساء (17–22)',
  'Late night (22–5)': 'آخر الليل (22–5)',
  Uncategorized: 'بلا فئة',
  Waste: 'هدر',
  Damage: 'تلف',
  'Loss|adjustment': 'فقدان',
  Breakage: 'كسر',
  'Short delivery|adjustment': 'فرق استلام',
  'Transfer shortfall|adjustment': 'فرق تحويل',
  'Expiry|reason': 'انتهاء صلاحية',
};
