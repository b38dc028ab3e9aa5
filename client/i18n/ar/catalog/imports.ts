export const imports = {
  'Download the template': 'نزّل النموذج',
  'Upload your file': 'ارفع ملفك',
  'Import Menu': 'استيراد المنيو',
  Added: 'أُضيف',
  'Import failed.': 'تعذّر الاستيراد.',
  'Network error during import.': 'انقطع الاتصال أثناء الاستيراد.',
  'Import complete: {parts}.': 'تم الاستيراد. {parts}.',
  '{n} skipped': 'المتروك: {n}',
  '{n} added': 'المضاف: {n}',
};
