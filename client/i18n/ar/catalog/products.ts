export const products = {
  'New category': 'فئة جديدة',
  'Failed to save category': 'تعذّر حفظ الفئة',
  'Nothing to export': 'لا يوجد شيء للتصدير',
  'Export to Excel': 'تصدير إلى Excel',
  'Unit cost': 'كلفة الوحدة',
  Discard: 'تجاهل',
  'Keep editing': 'متابعة التعديل',
  'Saving...': 'جارٍ الحفظ…',
  'Search by name or barcode…': 'ابحث بالاسم أو الباركود…',
  Restock: 'تزويد المخزون',
  'e.g. {n}': 'مثلاً {n}',
  'Failed to delete': 'تعذّر الحذف',
};
