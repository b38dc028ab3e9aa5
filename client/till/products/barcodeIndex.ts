import type { MenuProduct } from '../../../shared/catalog/products';
import { barcodeDigits, parseWeighedBarcode, type WeighedBarcodeRules } from './scaleLabel';

/** What a code stands for: one unit of a product, or a carton of it. */
export type Scanned = { product: MenuProduct; isCase: boolean };

/** Of two products with the same code the later one counts. */
export function barcodeIndexOf(products: MenuProduct[]): Map<string, Scanned> {
  const index = new Map<string, Scanned>();
  for (const product of products) {
    if (product.barcode) index.set(String(product.barcode), { product, isCase: false });
    if (product.case_barcode) index.set(String(product.case_barcode), { product, isCase: true });
  }
  return index;
}

/** Products by the item code that a scale prints, written without the zeros in front. */
export function scaleItemIndexOf(
  products: MenuProduct[],
  rules: WeighedBarcodeRules,
): Map<string, MenuProduct> {
  const index = new Map<string, MenuProduct>();
  for (const product of products) {
    if (!product.barcode) continue;
    index.set(barcodeDigits(product.barcode), product);
    // Some shops store a whole label as the product's barcode.
    const label = parseWeighedBarcode(String(product.barcode), rules);
    if (label) index.set(barcodeDigits(label.itemCode), product);
  }
  return index;
}
