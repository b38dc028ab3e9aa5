export const reports = {
  'Cash Drawer': 'درج النقد',
  'Scope: branch “{name}”': 'النطاق: فرع «{name}»',
  'In transit': 'في الطريق',
};
