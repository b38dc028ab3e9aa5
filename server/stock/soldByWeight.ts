import { MASS_UNITS } from '../../shared/units';
import type { Driver } from '../db/contract';
import { isOnlyLine, type OnlyLine, ownsItem } from './ownStock';

type WeighedLine = Pick<OnlyLine, 'product_id' | 'quantity' | 'product_name' | 'item_name'>;

/** The products that are goods kept in kilos or grams, and no dish made of them; of all, or whether this one is. */
export async function soldByWeight(db: Driver, productId?: string): Promise<Set<string>> {
  const lines = await db.all<WeighedLine>(
    `SELECT line.product_id, line.quantity, product.name AS product_name, item.name AS item_name
       FROM inventory AS item
       JOIN product_recipes AS line ON line.inventory_id = item.id
       JOIN products AS product ON product.id = line.product_id
      WHERE LOWER(TRIM(item.unit)) IN (${MASS_UNITS.map(() => '?').join(', ')})
        AND line.quantity > 0 AND ${isOnlyLine('line')}
        ${productId ? 'AND line.product_id = ?' : ''}`,
    [...MASS_UNITS, ...(productId ? [productId] : [])],
  );
  return new Set(lines.filter(ownsItem).map(({ product_id }) => product_id));
}
