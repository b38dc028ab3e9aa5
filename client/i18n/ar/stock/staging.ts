export const staging = {
  'Define your products before first use: name, barcode, cost and sale price. Rows wait here until you import them — each one becomes a product with its stock link, born at the staged cost.':
    'عرّف منتجاتك قبل أول استخدام: الاسم والباركود والتكلفة وسعر البيع. تبقى الصفوف هنا حتى تستوردها، فيصبح كل صف منتجاً مربوطاً بمخزونه وبالتكلفة التي أدخلتها.',
  'Define your materials before first use. Nothing on this page touches live stock, products or costs — rows wait here until you import them into inventory in one deliberate step.':
    'عرّف موادك قبل أول استخدام. لا شيء في هذه الصفحة يمسّ المخزون أو المنتجات أو التكاليف — تبقى الصفوف هنا حتى تستوردها إلى المخزون بخطوة واحدة.',
  'Add materials': 'إضافة مواد',
  Staged: 'بانتظار الاستيراد',
  Imported: 'تم الاستيراد',
  'Selected: {n}': 'المحدد: {n}',
  'Import to inventory': 'استيراد إلى المخزون',
  'The materials list is available in Tavlin Web only.': 'قائمة المواد متاحة في Tavlin Web فقط.',
  'Rows that were imported but still show as staged: {count}.':
    'صفوف استُوردت وما زالت تظهر بانتظار الاستيراد: {count}.',
  'Could not load the materials list.': 'تعذّر تحميل قائمة المواد.',
  'No materials yet. Add rows manually or upload the Excel template.':
    'لا توجد مواد بعد. أضف صفوفاً يدوياً أو ارفع قالب Excel.',
  'Columns: Product Name, Barcode, Cost, Sale Price, Opening qty.':
    'الأعمدة: اسم المنتج، الباركود، التكلفة، سعر البيع، كمية افتتاحية.',
  'Columns: Item Name, Base unit, Category, Reorder point, Target level, Opening qty, Cost / unit.':
    'الأعمدة: اسم العنصر، وحدة الأساس، الصنف، نقطة إعادة الطلب، المستوى المستهدف، كمية افتتاحية، كلفة الوحدة.',
  'Rows ready to stage': 'صفوف جاهزة للإضافة',
  'Rows with a cell that is not a number: {count}. Such a cell is staged empty.':
    'صفوف فيها خانة ليست رقماً: {count}. تُضاف هذه الخانات فارغة.',
  'Add {n} rows': ['إضافة صف واحد', 'إضافة صفّين', 'إضافة {n} صفوف', 'إضافة {n} صفاً'],
  'Could not update the staged item.': 'تعذّر تعديل المادة.',
  'Delete this material?': 'حذف هذه المادة؟',
  'Could not delete the staged item.': 'تعذّر حذف المادة.',
  'Already existed': 'موجودة مسبقاً',
  'e.g. Milk 1L': 'مثال: حليب 1 لتر',
  'Sale Price': 'سعر البيع',
  'Every product needs a sale price: {name}': 'كل منتج يحتاج سعر بيع: {name}',
  'Could not mark the rows as imported.': 'تعذّر تسجيل الصفوف كمستوردة.',
  'Import complete: {a} added · {b} already existed · {c} failed.':
    'اكتمل الاستيراد: أُضيف {a} · موجود مسبقاً {b} · فشل {c}.',
  'Could not stage the items.': 'تعذّرت إضافة المواد إلى القائمة.',
  '{n} staged · {m} duplicates skipped.': 'أُضيف إلى القائمة: {n} · مكرر تم تخطّيه: {m}.',
  '{n} staged.': 'أُضيف إلى القائمة: {n}.',
};
