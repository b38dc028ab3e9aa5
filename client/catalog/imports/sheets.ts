import type { ExcelSheet } from '../../office/excel';
import type { SheetShape } from '../../office/readSheet';

const PRODUCT_HEADER_ALIASES = {
  name: ['product name', 'name', 'اسم المنتج', 'الاسم'],
  barcode: ['barcode', 'الباركود', 'رقم الباركود'],
  category: ['category', 'الفئة', 'التصنيف'],
  price: ['sale price', 'price', 'السعر', 'سعر البيع'],
  case_size: ['case size', 'units per case', 'حجم الكرتون', 'عدد الوحدات بالكرتون'],
  // Without a case size a case is one unit, so plain quantities and unit costs belong here too.
  cases_received: [
    'cases received',
    'cartons',
    'عدد الكراتين',
    'الكراتين',
    'quantity',
    'qty',
    'stock',
    'الكمية',
    'كمية',
    'العدد',
    'المخزون',
  ],
  cost_per_case: [
    'cost per case',
    'cost',
    'تكلفة الكرتون',
    'unit cost',
    'cost per unit',
    'الكلفة',
    'التكلفة',
    'تكلفة القطعة',
    'تكلفة الحبة',
    'سعر الشراء',
    'سعر التكلفة',
  ],
  low_stock_threshold: ['low stock threshold', 'low stock', 'حد التنبيه', 'حد المخزون المنخفض'],
};

const RECIPE_HEADER_ALIASES = {
  product: ['product name', 'product', 'اسم المنتج', 'المنتج', 'الصنف'],
  ingredient: ['ingredient', 'raw material', 'المكوّن', 'المكون', 'المادة'],
  quantity: ['quantity', 'qty', 'amount', 'الكمية', 'المقدار'],
  unit: ['unit', 'الوحدة'],
};

type ProductShape = SheetShape<keyof typeof PRODUCT_HEADER_ALIASES>;

export const MENU_SHEET: ProductShape = { titles: PRODUCT_HEADER_ALIASES, numbers: ['price'] };
export const PRODUCT_SHEET: ProductShape = {
  titles: PRODUCT_HEADER_ALIASES,
  numbers: ['price', 'case_size', 'cases_received', 'cost_per_case', 'low_stock_threshold'],
};
export const RECIPE_SHEET: SheetShape<keyof typeof RECIPE_HEADER_ALIASES> = {
  titles: RECIPE_HEADER_ALIASES,
  numbers: ['quantity'],
};

export type Template = ExcelSheet & { file: string };

const template = (
  name: string,
  file: string,
  titles: string[],
  ...rows: (string | number)[][]
): Template => ({
  name,
  file,
  rows: rows.map(cells => Object.fromEntries(titles.map((title, at) => [title, cells[at]]))),
});

export const MENU_TEMPLATE = template(
  'Menu',
  'menu_import_template.xlsx',
  ['Product Name', 'Category', 'Sale Price'],
  ['Espresso', 'Hot Drinks', 1.5],
  ['Cappuccino', 'Hot Drinks', 2],
  ['Chicken Sandwich', 'Sandwiches', 3.5],
);

export const PRODUCT_TEMPLATE = template(
  'Products',
  'product_import_template.xlsx',
  [
    'Product Name',
    'Barcode',
    'Category',
    'Sale Price',
    'Case Size',
    'Cases Received',
    'Cost per Case',
    'Low Stock Threshold',
  ],
  ['Sample Water 500ml', '6291234567890', 'Beverages', 0.35, 24, 10, 6, 12],
);

export const RECIPE_TEMPLATE = template(
  'Recipes',
  'recipe_import_template.xlsx',
  ['Product Name', 'Ingredient', 'Quantity', 'Unit'],
  ['Latte', 'Espresso Beans', 18, 'غرام'],
  ['Latte', 'Milk', 200, 'مل'],
  ['Latte', 'Paper Cup', 1, 'حبة'],
);
