export const appLinking = {
  'Activate this device': 'ربط هذا الجهاز',
  'Activate with your Tavlin account': 'اربط الجهاز بحسابك في تافلين',
  'Activating...': 'جارٍ الربط…',
  'Activation failed.': 'لم ينجح الربط.',
  'Choose the branch for this device': 'اختر الفرع لهذا الجهاز',
  'Device activated for {name}! Loading...': 'تم ربط الجهاز مع {name}. جارٍ التحميل…',
  'Device name (optional)': 'اسم الجهاز (اختياري)',
  Password: 'كلمة المرور',
  'Sign in with the same email and password you use on the owner dashboard.':
    'ادخل بنفس البريد وكلمة المرور التي تستخدمها في لوحة المالك.',
  'Tavlin Cashier': 'كاشير تافلين',
  'Your account manages more than one branch.': 'حسابك يدير أكثر من فرع.',
  'e.g. Main cashier': 'مثلاً: الكاشير الرئيسي',
  'Device name': 'اسم الجهاز',
  Email: 'البريد الإلكتروني',
};
