import { STAGED_FIGURES, type StagedFields } from '../../../shared/web/staging';
import { exportWorkbook } from '../../office/excel';
import type { StagingForm } from './rows';

const STAGING_HEADER_ALIASES = {
  name: ['item name', 'name', 'product name', 'اسم العنصر', 'الاسم', 'اسم المادة', 'اسم المنتج'],
  unit: ['base unit', 'unit', 'وحدة الأساس', 'الوحدة'],
  category: ['category', 'الصنف', 'التصنيف', 'الفئة'],
  min_level: ['reorder point', 'reorder point (min)', 'min', 'نقطة إعادة الطلب', 'حد الطلب', 'الحد الأدنى'],
  par_level: ['target level', 'target level (par)', 'par', 'المستوى المستهدف', 'المستوى المستهدف (par)'],
  opening_qty: ['opening qty', 'opening quantity', 'كمية افتتاحية', 'الكمية الافتتاحية', 'رصيد افتتاحي'],
  opening_cost: [
    'cost / unit',
    'unit cost',
    'cost',
    'كلفة الوحدة',
    'تكلفة الوحدة',
    'الكلفة',
    'التكلفة',
    'سعر الشراء',
  ],
  barcode: ['barcode', 'الباركود', 'باركود'],
  sale_price: ['sale price', 'price', 'سعر البيع', 'السعر'],
} satisfies Record<keyof StagedFields, string[]>;

export const STAGING_SHEET = { titles: STAGING_HEADER_ALIASES, numbers: STAGED_FIGURES };

/** The titles, then two examples. */
const TEMPLATES = {
  products: [
    ['اسم المنتج', 'الباركود', 'التكلفة', 'سعر البيع', 'كمية افتتاحية'],
    ['حليب 1 لتر', '6281000000014', 0.85, 1.1, 24],
    ['أرز 1 كيلو', '6281000000021', 0.95, 1.25, ''],
  ],
  materials: [
    [
      'اسم العنصر',
      'وحدة الأساس',
      'الصنف',
      'نقطة إعادة الطلب',
      'المستوى المستهدف',
      'كمية افتتاحية',
      'كلفة الوحدة',
    ],
    ['بطاطا', 'كيلو', 'خضار', 5, 20, 10, 0.45],
    ['حليب', 'لتر', 'ألبان', 10, 40, '', ''],
  ],
};

export function downloadStagingTemplate(form: StagingForm) {
  const [titles = [], ...examples] = TEMPLATES[form];
  const rows = examples.map(cells => Object.fromEntries(titles.map((title, at) => [title, cells[at]])));
  return exportWorkbook([{ name: 'Materials', rows }], 'materials_template.xlsx');
}
