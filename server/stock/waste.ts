import { createHash } from 'node:crypto';
import type { WasteReply, WasteRequest } from '../../shared/stock/losses';
import { normalizeLossReason, type StockReason } from '../../shared/stock/reasons';
import { type Driver, inTransaction, type Transaction } from '../db';
import type { ProductRow, StockAdjustmentRow } from '../db/rows';
import { CLIENT_REF_RE, readFields, readNumber, readText, readWords } from '../http/body';
import { forCallers, httpError } from '../http/errors';
import { applyStockAdjustment } from './adjustments';
import { lockStock } from './avgCost';
import { itemById } from './itemQueries';
import { noTrackedStock } from './ownStock';
import { productStockLink } from './productStock';

type Waste = {
  quantity: number;
  reason: StockReason;
  note: string;
  cashierName: string;
  /** Made from the caller's reference, so that the same sheet typed in again moves nothing. */
  id?: string;
};

/** Goods that are gone, and what they are gone from. */
type Target = { inventoryId: string; productId?: string; name: string };

/** `request` stands in for the reference of a caller that names none. */
export function readWaste(body: unknown, request: string | null): Waste {
  const { quantity: sent, reason, note, cashier_name, client_ref } = readFields<WasteRequest>(body);
  const quantity = readNumber(sent);
  if (!(quantity > 0)) throw httpError(400, 'Enter a positive quantity.');
  return {
    quantity,
    reason: normalizeLossReason(readText(reason)),
    note: readText(note),
    cashierName: readText(cashier_name),
    id: wasteRefId(client_ref || request),
  };
}

function wasteRefId(clientRef: unknown): string | undefined {
  const reference = readWords(clientRef);
  if (!reference) return undefined;
  if (!CLIENT_REF_RE.test(reference)) {
    throw httpError(400, forCallers('client_ref must be 6-96 characters of letters, digits, _ : . -'));
  }
  return `wr${createHash('sha1').update(reference).digest('hex').slice(0, 24)}`;
}

export async function productTarget(db: Driver, productId: string): Promise<Target> {
  const product = await db.get<Pick<ProductRow, 'name'>>('SELECT name FROM products WHERE id = ?', productId);
  if (!product) throw httpError(404, 'Product not found.');
  const inventoryId = await productStockLink(db, productId);
  if (!inventoryId) throw noTrackedStock();
  return { inventoryId, productId, name: product.name };
}

export async function itemTarget(db: Driver, id: string): Promise<Target> {
  const item = await itemById(db, id);
  if (!item) throw httpError(404, 'Item not found');
  return { inventoryId: id, name: item.name };
}

const wasteTwin = (db: Driver, id: string) =>
  db.get<Pick<StockAdjustmentRow, 'id' | 'delta'>>(
    'SELECT id, delta FROM stock_adjustments WHERE id = ?',
    id,
  );

type Recorded = Omit<WasteReply, 'success'>;

/** Takes waste out of stock, once for each reference. */
export async function recordWaste(
  db: Driver,
  targetIn: (tx: Transaction) => Promise<Target>,
  waste: Waste,
): Promise<Recorded> {
  try {
    return await inTransaction(db, async tx => {
      await lockStock(tx);
      const target = await targetIn(tx);
      return (await recordedBefore(tx, waste)) ?? takeOut(tx, target, waste);
    });
  } catch (error) {
    // Where several servers share a database, the same sheet may come in through two of them at once.
    const before = isUniqueViolationErr(error) ? await recordedBefore(db, waste) : null;
    if (!before) throw error;
    return before;
  }
}

async function takeOut(
  tx: Transaction,
  target: Target,
  { quantity, cashierName, ...waste }: Waste,
): Promise<Recorded> {
  await applyStockAdjustment(tx, { ...target, ...waste, delta: -quantity, createdBy: cashierName });
  const item = await itemById(tx, target.inventoryId);
  return { removed: quantity, stock: item?.quantity ?? null, adjustment_id: waste.id };
}

async function recordedBefore(db: Driver, { id }: Waste): Promise<Recorded | null> {
  const twin = id && (await wasteTwin(db, id));
  return twin ? { duplicate: true, adjustment_id: twin.id, removed: Math.abs(twin.delta) } : null;
}

const isUniqueViolationErr = (error: unknown) =>
  /UNIQUE constraint|duplicate key value|SQLITE_CONSTRAINT/i.test(String((error as Error)?.message));

/** The latest changes of stock that are no sales, losses and corrections alike. */
export function latestAdjustments(db: Driver, limit: number): Promise<StockAdjustmentRow[]> {
  return db.all(
    `SELECT id, inventory_id, product_id, name, delta, reason, note, created_by, created_at
       FROM stock_adjustments
      ORDER BY created_at DESC, id DESC
      LIMIT ?`,
    limit,
  );
}
