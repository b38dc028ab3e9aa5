import type { DeleteProductsReply } from '../../shared/catalog/productRequests';
import { type Driver, inTransaction } from '../db';
import { forgetChannelPrices } from '../money/productPrices';
import { deleteUnusedItem } from '../stock/itemChanges';
import { ownStockOf } from '../stock/ownStock';
import { queueModifierGroupDoc } from './options/documents';
import { storedProduct } from './productQueries';

/**
 * Deletes a product with all that belongs to it alone; false when there is none. Sold lines and stock
 * adjustments stay as history.
 */
export async function deleteProductCascade(db: Driver, id: string): Promise<boolean> {
  const product = await storedProduct(db, id);
  const ownStock = product && (await ownStockOf(db, id, product.name));
  const groups = await db.all<{ group_id: string }>(
    'SELECT group_id FROM product_modifier_groups WHERE product_id = ?',
    id,
  );
  await db.run('DELETE FROM products WHERE id = ?', id);
  await db.run('DELETE FROM product_recipes WHERE product_id = ?', id);
  await db.run('DELETE FROM product_modifier_groups WHERE product_id = ?', id);
  for (const { group_id } of groups) await queueModifierGroupDoc(db, group_id);
  await forgetChannelPrices(db, id);
  if (ownStock) await deleteUnusedItem(db, ownStock.id);
  return product !== undefined;
}

/** Deletes many products, each for itself: one that fails leaves the others deleted. */
export async function deleteProducts(db: Driver, ids: string[]): Promise<DeleteProductsReply> {
  const counts = { deleted: 0, missing: 0, failed: 0 };
  for (const id of ids) {
    try {
      const wasThere = await inTransaction(db, () => deleteProductCascade(db, id));
      counts[wasThere ? 'deleted' : 'missing']++;
    } catch (error) {
      console.error('bulk-delete failed for product', id, error);
      counts.failed++;
    }
  }
  return counts;
}
