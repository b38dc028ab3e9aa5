/** Words that every area may use. */
export const common = {
  Cancel: 'إلغاء',
  Close: 'إغلاق',
  'Try again': 'حاول مرة ثانية',
};
