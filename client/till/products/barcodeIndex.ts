import type { Product } from '../product';
import { barcodeDigits, parseWeighedBarcode, type WeighedBarcodeRules } from './scaleLabel';

/** What a code stands for: one unit of a product, or a carton of it. */
export type Scanned = { product: Product; isCase: boolean };

/** Of two products with the same code the later one counts. */
export function barcodeIndexOf(products: Product[]): Map<string, Scanned> {
  const index = new Map<string, Scanned>();
  for (const product of products) {
    if (product.barcode) index.set(String(product.barcode), { product, isCase: false });
    if (product.case_barcode) index.set(String(product.case_barcode), { product, isCase: true });
  }
  return index;
}

/** Products by the item code that a scale prints, written without the zeros in front. */
export function scaleItemIndexOf(products: Product[], rules: WeighedBarcodeRules): Map<string, Product> {
  const index = new Map<string, Product>();
  for (const product of products) {
    if (!product.barcode) continue;
    index.set(barcodeDigits(product.barcode), product);
    // Some shops store a whole label as the product's barcode.
    const label = parseWeighedBarcode(String(product.barcode), rules);
    if (label) index.set(barcodeDigits(label.itemCode), product);
  }
  return index;
}
