import { allByIds } from '../db/bulk';
import type { Driver } from '../db/contract';

/** The products and options in whose recipes these items are, or what the kitchen makes of them. */
export async function soldWith(db: Driver, itemIds: string[]): Promise<string[]> {
  const idsFrom = (items: string[], sql: string) =>
    allByIds<{ id: string }>(db, items, ids => `${sql} WHERE inventory_id IN (${ids})`);
  const made = await idsFrom(
    itemIds,
    `SELECT output_inventory_id AS id FROM prep_recipe_lines JOIN prep_recipes AS prep ON prep.id = prep_id`,
  );
  const items = [...itemIds, ...made.map(({ id }) => id)];
  const products = await idsFrom(items, 'SELECT DISTINCT product_id AS id FROM product_recipes');
  const options = await idsFrom(items, 'SELECT DISTINCT option_id AS id FROM modifier_option_recipes');
  return [...products, ...options].map(({ id }) => id);
}
