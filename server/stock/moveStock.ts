import type { SqlValue, Transaction } from '../../db/contract';
import { httpError } from '../../http/errors';

/**
 * Runs an update of one stock item by its id. False: the item is gone. Where each branch has its own rows, a
 * session that sees several of them may change none.
 */
export async function updateStock(
  tx: Transaction,
  sql: string,
  params: SqlValue[],
  id: string,
): Promise<boolean> {
  const { changes } = await tx.run(sql, params);
  if (changes > 0) return true;
  if (!(await tx.get('SELECT id FROM inventory WHERE id = ?', id))) return false;
  throw httpError(409, 'Pick a branch first: this stock movement needs a single branch.');
}

/** The same for an item without which the whole movement would be wrong. */
export async function mustUpdateStock(
  tx: Transaction,
  sql: string,
  params: SqlValue[],
  id: string,
  name: string,
): Promise<void> {
  if (await updateStock(tx, sql, params, id)) return;
  throw httpError(
    409,
    `«${name || id}» has no stock row in this branch — add it to this branch's inventory first.`,
  );
}
