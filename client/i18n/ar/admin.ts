/** The back office's frame. */
export const admin = {
  Admin: 'الإدارة',
  'Admin Access': 'دخول الإدارة',
  'Back to Cashier': 'العودة إلى الكاشير',
  'Close menu': 'إغلاق القائمة',
  'Enter admin PIN to open the management panel': 'أدخل رقم الإدارة لفتح لوحة الإدارة',
  'Lock Admin & Exit': 'قفل الإدارة والخروج',
  'Open menu': 'فتح القائمة',
};
