import { barcodeIn } from '../../../shared/catalog/barcode';
import { barcodeFault } from '../../../shared/catalog/barcodeFault';
import { categoryMeant } from '../../../shared/categories';
import { parseJsonObject } from '../../../shared/json';
import { tidyCode, tidyPhone } from '../../../shared/people';
import { isBarcodeTaken } from '../../catalog/barcodes';
import { categoryNames } from '../../catalog/categoryNames';
import { DAY_MS, nowMs, sqliteTime } from '../../clock';
import { forgetTestFilings } from '../../einvoice/testMode';
import { billCloses, billJoins, billMoves } from '../../seating/stays';
import type { Transaction } from '../contract';
import { oncePerFile } from '../markers';
import type { OrderRow } from '../rows';
import { defaultChannel, invoiceCounter } from './seeds';
import { taxRatesOfFile } from './taxRates';

type Fix = (tx: Transaction) => Promise<void>;

/**
 * What an earlier version left behind, put right in this order: an order's type comes from its channel.
 * Each fix runs in a transaction of its own at every launch, so one that reads all orders does it once.
 */
export const dataFixes: Record<string, Fix> = {
  'payments of paid orders': tx => oncePerFile(tx, 'order_payments_v1', paymentsOfPaidOrders),
  'received purchase orders': tx => oncePerFile(tx, 'received_qty_v1', linesOfReceivedOrders),
  'invoice counter': invoiceCounter,
  'category names': productsUnderTheirCategory,
  barcodes: tx => oncePerFile(tx, 'barcodes_as_scanned_v1', barcodesAsScanned),
  'phones and codes': tx => oncePerFile(tx, 'phones_v1', phonesAndCodes),
  'default channel': defaultChannel,
  'order types of channels': orderTypesOfChannels,
  'order types': tx => oncePerFile(tx, 'order_types_v1', orderTypes),
  'calls that nobody could close': callsOfDots,
  'accounts of owed orders': tx => oncePerFile(tx, 'owed_orders_v1', accountsOfOwedOrders),
  'tables that were deleted': tx => oncePerFile(tx, 'deleted_tables_v1', tablesDeletedBefore),
  'bills that left their tables': tx => oncePerFile(tx, 'table_stays_v1', billsThatLeftTables),
  'e-invoices of test mode': tx => oncePerFile(tx, 'test_invoices_v1', invoicesOfTestMode),
  'tax rates': tx => oncePerFile(tx, 'tax_rates_v1', taxRatesOfFile),
};

/** One row for each meal of a subscription; a second one is added to the first, so no paid meal is lost. */
export async function mealBalancesWithoutTwins(tx: Transaction): Promise<void> {
  const twins = await tx.all<{ id: number; subscription: number; meal: string; total: number; used: number }>(
    `SELECT MIN(id) AS id, active_subscription_id AS subscription, meal_label AS meal,
            SUM(total_quantity) AS total, SUM(used_quantity) AS used
       FROM subscription_balance
      GROUP BY active_subscription_id, meal_label
     HAVING COUNT(*) > 1`,
  );
  for (const { id, subscription, meal, total, used } of twins) {
    await tx.run(
      'UPDATE subscription_balance SET total_quantity = ?, used_quantity = ? WHERE id = ?',
      total,
      used,
      id,
    );
    await tx.run(
      'DELETE FROM subscription_balance WHERE active_subscription_id = ? AND meal_label = ? AND id <> ?',
      subscription,
      meal,
      id,
    );
  }
}

async function paymentsOfPaidOrders(tx: Transaction): Promise<void> {
  await tx.run(
    `INSERT OR IGNORE INTO order_payments (id, order_id, method, amount, created_at)
     SELECT id || '__p0', id, payment_method, total, date
       FROM orders
      WHERE payment_status = 'paid' AND status <> 'Cancelled'
        AND payment_method IN ('Cash', 'Card', 'Wallet')
        AND NOT EXISTS (SELECT 1 FROM order_payments WHERE order_payments.order_id = orders.id)`,
  );
}

/**
 * Orders used to arrive whole, and their lines did not say how much of them had come. A void takes out what they say.
 */
async function linesOfReceivedOrders(tx: Transaction): Promise<void> {
  await tx.run(
    `UPDATE purchase_order_lines SET received_qty = quantity
      WHERE received_qty = 0 AND po_id IN (SELECT id FROM purchase_orders WHERE status = 'received')`,
  );
}

/** Phones once chose these ids, and no path leads to them. An open call takes in all later ones of its table. */
async function callsOfDots(tx: Transaction): Promise<void> {
  await tx.run("UPDATE service_calls SET status = 'closed' WHERE status = 'open' AND id IN ('.', '..')");
}

/** The kitchen's printers find a product's category by its exact name. */
async function productsUnderTheirCategory(tx: Transaction): Promise<void> {
  const names = await categoryNames(tx);
  for (const { category } of await tx.all<{ category: string }>('SELECT DISTINCT category FROM products')) {
    const name = categoryMeant(category, names);
    if (name !== category)
      await tx.run('UPDATE products SET category = ? WHERE category = ?', name, category);
  }
}

/** Barcodes used to be kept as they were typed, in which no scanner finds them. */
async function barcodesAsScanned(tx: Transaction): Promise<void> {
  for (const column of ['barcode', 'case_barcode'] as const) {
    const products = await tx.all<{ id: string; code: string }>(
      `SELECT id, ${column} AS code FROM products WHERE ${column} <> ''`,
    );
    for (const { id, code } of products) {
      const folded = barcodeIn(code);
      const scanned = barcodeFault(folded) ? '' : folded;
      if (scanned === code || (scanned && (await isBarcodeTaken(tx, scanned)))) continue;
      await tx.run(`UPDATE products SET ${column} = ? WHERE id = ?`, scanned || null, id);
    }
  }
}

/** So that they are found, and can be read by others. Of two subscribers with one number, the second keeps its own. */
async function phonesAndCodes(tx: Transaction): Promise<void> {
  const kept: [table: string, column: string, tidy: (text: string) => string][] = [
    ['customers', 'phone', tidyPhone],
    ['suppliers', 'phone', tidyPhone],
    ['subscribers', 'phone', tidyPhone],
    ['suppliers', 'tax_number', tidyCode],
    ['promotions', 'coupon_code', tidyCode],
    ['business_settings', 'business_phone', tidyCode],
    ['business_settings', 'jofotara_client_id', tidyCode],
    ['business_settings', 'jofotara_income_sequence', tidyCode],
    ['business_settings', 'jofotara_seller_tin', tidyCode],
  ];
  for (const [table, column, tidy] of kept) {
    const rows = await tx.all<{ id: string | number; text: string }>(
      `SELECT id, ${column} AS text FROM ${table} WHERE ${column} <> '' ORDER BY id`,
    );
    const taken = new Set(rows.map(({ text }) => text));
    for (const { id, text } of rows) {
      const tidied = tidy(text);
      if (tidied === text || (table === 'subscribers' && taken.has(tidied))) continue;
      taken.add(tidied);
      await tx.run(`UPDATE ${table} SET ${column} = ? WHERE id = ?`, tidied, id);
    }
  }
}

/** A channel that takes no cash at the till is a delivery platform. */
async function orderTypesOfChannels(tx: Transaction): Promise<void> {
  await tx.run(
    `UPDATE sales_channels
        SET default_order_type = CASE WHEN count_cash_immediately = 0 THEN 'delivery' ELSE 'dine_in' END
      WHERE default_order_type = ''`,
  );
}

async function orderTypes(tx: Transaction): Promise<void> {
  await tx.run(
    `UPDATE orders
        SET order_type = CASE
              WHEN table_id IS NOT NULL THEN 'dine_in'
              ELSE COALESCE((SELECT NULLIF(default_order_type, '')
                               FROM sales_channels
                              WHERE id = orders.sales_channel_id), 'takeaway')
            END
      WHERE order_type = ''`,
  );
}

/** An order in the kitchen is told by its account from one that still has to be paid. */
async function accountsOfOwedOrders(tx: Transaction): Promise<void> {
  await tx.run(
    `UPDATE orders
        SET settlement_account_id = m.settlement_account_id
       FROM payment_methods AS m
      WHERE m.name = orders.payment_method AND m.kind = 'receivable'
        AND orders.payment_status = 'unpaid' AND orders.status <> 'Cancelled'
        AND orders.settlement_account_id IS NULL`,
  );
}

/** Their printed codes may still lie on tables of the same name; the orders know which that was. */
async function tablesDeletedBefore(tx: Transaction): Promise<void> {
  const known = await tx.all<{ id: string; name: string; deleted_at: string }>(
    `SELECT o.table_id AS id, o.table_name AS name, MAX(o.date) AS deleted_at
       FROM orders o
      WHERE o.table_id <> '' AND o.table_name <> ''
        AND NOT EXISTS (SELECT 1 FROM dining_tables t WHERE t.id = o.table_id)
      GROUP BY o.table_id, o.table_name
      ORDER BY MAX(o.date)`,
  );
  for (const { id, name, deleted_at } of new Map(known.map(table => [table.id, table])).values())
    await tx.run(
      'INSERT OR IGNORE INTO deleted_tables (id, name, deleted_at) VALUES (?, ?, ?)',
      id,
      name,
      deleted_at,
    );
}

type BillAtTable = Pick<OrderRow, 'payment_status'> & { id: string; table_id: string };

/** The ledger tells of the last hours: guests' orders from then may still be under way. */
async function billsThatLeftTables(tx: Transaction): Promise<void> {
  const events = await tx.all<{ kind: string; id: string; payload: string; created_at: string }>(
    `SELECT kind, order_id AS id, payload, created_at FROM ledger_events
      WHERE kind IN ('table_move', 'round_add', 'settle', 'void') AND created_at >= ? ORDER BY seq`,
    sqliteTime(nowMs() - DAY_MS / 2),
  );
  for (const { kind, id, payload, created_at } of events) {
    const { from_table_id, merged_from, mode } = parseJsonObject(payload) as Record<string, string>;
    const at = `${created_at}Z`;
    if (kind === 'table_move' && from_table_id) await billMoves(tx, { id, table_id: from_table_id }, at);
    const left = kind === 'round_add' ? merged_from : kind === 'settle' || mode === 'cancel' ? id : undefined;
    const bill =
      left &&
      (await tx.get<BillAtTable>(
        "SELECT id, table_id, payment_status FROM orders WHERE id = ? AND table_id <> ''",
        left,
      ));
    if (!bill) continue;
    if (kind === 'round_add') await billJoins(tx, bill, id);
    // A paid one that was cancelled later had left before.
    else if (kind === 'settle' || bill.payment_status === 'unpaid') await billCloses(tx, bill, at);
  }
}

/** Since then a shop forgets them when it leaves test mode. */
async function invoicesOfTestMode(tx: Transaction): Promise<void> {
  const inTestMode = await tx.get(
    "SELECT id FROM business_settings WHERE id = 1 AND jofotara_enabled = 1 AND jofotara_env <> 'prod'",
  );
  if (!inTestMode) await forgetTestFilings(tx);
}
