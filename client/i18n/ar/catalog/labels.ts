export const labels = {
  'Search by name or barcode…': 'ابحث بالاسم أو الباركود…',
  Printer: 'الطابعة',
};
