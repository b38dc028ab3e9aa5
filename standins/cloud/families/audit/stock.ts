import { readNumber, readText } from '../../../../server/http/body';
import { r3 } from '../../../../shared/money/fils';
import { db } from '../../database/handle';
import { documentById, linesOfDocument } from '../adjustments/documents';
import type { ActionKey } from './labels';
import { comparing, type Watch } from './watch';

export const quantityEdited = comparing(
  ({ id }) =>
    db.get<{ name: string; quantity: number }>('SELECT name, quantity FROM inventory WHERE id = ?', id),
  (old, now, { id }) => {
    if (!old || !now || old.quantity === now.quantity) return undefined;
    const details = { name: now.name, old_quantity: r3(old.quantity), new_quantity: r3(now.quantity) };
    return { action: 'stock_edit', subject_id: id, details };
  },
);

const WASTED = {
  inventory: 'SELECT name FROM inventory WHERE id = ?',
  products: 'SELECT name FROM products WHERE id = ?',
  batches: 'SELECT name FROM products WHERE id = (SELECT product_id FROM product_batches WHERE id = ?)',
};

export const wasted =
  (what: keyof typeof WASTED): Watch =>
  async ({ id, body }) =>
  async reply => {
    // A batch may have been written off before, or sold out.
    if (!(readNumber(reply.removed) > 0)) return undefined;
    const item = await db.get<{ name: string }>(WASTED[what], id);
    const items = [{ name: item?.name, qty: readNumber(reply.removed) }];
    return {
      action: 'stock_waste',
      subject_id: id,
      details: { reason: readText(body.note, 200) || undefined, items },
    };
  };

export const stocktakeApplied: Watch =
  async ({ id }) =>
  async reply => {
    const items = await db.all<{ name: string; qty: number }>(
      "SELECT name, delta AS qty FROM stock_adjustments WHERE reason = 'stocktake' AND note = ? ORDER BY ABS(delta) DESC",
      `Stocktake ${id}`,
    );
    const down = items.filter(({ qty }) => qty < 0).length;
    const details = {
      counted: readNumber(reply.counted),
      changed: items.length,
      down,
      up: items.length - down,
      items: items.map(({ name, qty }) => ({ name, qty: r3(qty) })),
    };
    return { action: 'stocktake_apply', subject_id: id, details };
  };

export const adjusted =
  (action: ActionKey): Watch =>
  async ({ id }) =>
  async reply => {
    const document = (await documentById(id || readText(reply.id)))!;
    const items = (await linesOfDocument(document.id)).map(({ name, delta }) => ({ name, qty: -delta }));
    const details = { ref_no: document.ref_no, reason: document.note || undefined, items };
    return { action, subject_id: document.id, amount: document.total_value, details };
  };
