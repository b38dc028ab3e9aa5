import { normalizeBusinessType } from '../../shared/businessTypes';
import type { Dish } from '../../shared/kitchen';
import { manualPriceFields, type PaperLine } from '../../shared/orders/kitchenLines';
import { type OrderLine, productIdsOf } from '../../shared/orders/lines';
import { quantityOf } from '../../shared/orders/sentLines';
import { allByIds } from '../db/bulk';
import type { Driver } from '../db/contract';
import { readOnce } from '../db/kept';
import type { ProductRow } from '../db/rows';
import { readText } from '../http/body';
import { getSettings } from '../settings/record';

/** What the shop's settings say of its kitchen. */
export const kitchenRules = (db: Driver) =>
  readOnce(db, 'kitchenRules', async () => {
    const settings = await getSettings(db, ['business_type', 'delivery_fee_product_id']);
    return {
      hasKitchen: normalizeBusinessType(settings.business_type) !== 'supermarket',
      feeProduct: settings.delivery_fee_product_id?.trim() ?? '',
    };
  });

export type SortedLine = { line: OrderLine; category: string };

/** Each dish with its category: its own, else its product's. The delivery's fee is none. */
export async function sortedDishes(db: Driver, sold: OrderLine[]): Promise<SortedLine[]> {
  const { feeProduct } = await kitchenRules(db);
  const lines = sold.filter(({ id }) => !feeProduct || String(id) !== feeProduct);
  const products = await allByIds<Pick<ProductRow, 'id' | 'category'>>(
    db,
    productIdsOf(lines.filter(line => !line.category)),
    ids => `SELECT id, category FROM products WHERE id IN (${ids})`,
  );
  const categories = new Map(products.map(({ id, category }) => [id, category]));
  return lines.map(line => ({
    line,
    category: String(line.category || categories.get(String(line.id)) || ''),
  }));
}

export function dishOf(line: PaperLine): Dish {
  const { name = '', variant, modifiers } = line;
  const dish: Dish = { name, quantity: quantityOf(line) };
  const note = readText(line.note, 120);
  if (variant) dish.variant = variant;
  if (Array.isArray(modifiers) && modifiers.length > 0) dish.modifiers = modifiers;
  if (note) dish.note = note;
  return Object.assign(dish, manualPriceFields(line));
}
