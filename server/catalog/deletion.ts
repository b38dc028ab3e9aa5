import type { DeleteProductsReply, OwnStockReply } from '../../shared/catalog/productRequests';
import { r3 } from '../../shared/money/fils';
import { type Driver, inTransaction, type Transaction } from '../db/contract';
import { rowById } from '../db/row';
import { forgetChannelPrices } from '../money/productPrices';
import { deleteUnusedItem, isNeededWithoutProducts } from '../stock/itemChanges';
import { ownStockOf } from '../stock/ownStock';
import { isSupermarket } from '../stock/shopType';
import { queueModifierGroupDoc } from './options/documents';

/**
 * A supermarket's products bring their stock item with them, and take it along. Elsewhere the goods were typed for
 * themselves, and stay on the shelf until the next menu has them.
 */
const stockToDelete = async (db: Driver, productIds: string[]) =>
  (await isSupermarket(db)) ? ownStockOf(db, productIds) : [];

/**
 * Deletes a product with all that belongs to it alone; false when there is none. Sold lines and stock
 * adjustments stay as history.
 */
export async function deleteProductCascade(
  tx: Transaction,
  id: string,
  employeeName?: string,
): Promise<boolean> {
  const product = await rowById(tx, 'products', id);
  const [ownStock] = await stockToDelete(tx, [id]);
  const groups = await tx.all<{ group_id: string }>(
    'SELECT group_id FROM product_modifier_groups WHERE product_id = ?',
    id,
  );
  await tx.run('DELETE FROM products WHERE id = ?', id);
  await tx.run('DELETE FROM product_recipes WHERE product_id = ?', id);
  await tx.run('DELETE FROM product_modifier_groups WHERE product_id = ?', id);
  for (const { group_id } of groups) await queueModifierGroupDoc(tx, group_id);
  await forgetChannelPrices(tx, id);
  if (ownStock) await deleteUnusedItem(tx, ownStock.id, employeeName);
  return product !== undefined;
}

/** Deletes many products, each for itself: one that fails leaves the others deleted. */
export async function deleteProducts(
  db: Driver,
  ids: string[],
  employeeName?: string,
): Promise<DeleteProductsReply> {
  const counts = { deleted: 0, missing: 0, failed: 0 };
  for (const id of ids) {
    try {
      const wasThere = await inTransaction(db, tx => deleteProductCascade(tx, id, employeeName));
      counts[wasThere ? 'deleted' : 'missing']++;
    } catch (error) {
      console.error('bulk-delete failed for product', id, error);
      counts.failed++;
    }
  }
  return counts;
}

/** What is in stock of these products alone: whoever deletes all of them deletes it, too. */
export async function stockDeletedWith(db: Driver, productIds: string[]): Promise<OwnStockReply> {
  const own = new Map((await stockToDelete(db, productIds)).map(item => [item.id, item]));
  const deleted: OwnStockReply = [];
  for (const { id, name, unit, quantity, avg_cost } of own.values()) {
    if (quantity <= 0 || (await isNeededWithoutProducts(db, id))) continue;
    deleted.push({ name, unit: unit ?? '', quantity, value: r3(quantity * avg_cost) });
  }
  return deleted.sort((a, b) => b.value - a.value || a.name.localeCompare(b.name));
}
