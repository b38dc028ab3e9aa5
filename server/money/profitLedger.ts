import { localParts } from '../../shared/days';
import { groupedBy } from '../../shared/groupedBy';
import { numberOf } from '../../shared/money/fils';
import type { LedgerRecord } from '../../shared/money/ledgerRecord';
import { allocateOrderProfit, type ProfitRecord, type ReturnRow } from '../../shared/money/profit';
import { LOSS } from '../../shared/money/profitTotals';
import { orderEmbeddedTax } from '../../shared/money/tax';
import { type Driver, hasColumn, type SqlValue } from '../db/contract';
import type { OrderRow } from '../db/rows';
import { COUNTED_SALE_SQL, getTaxRate, orderTaxRates } from '../sales/tax';

const COLUMNS = [
  'id',
  'order_seq',
  'date',
  'total',
  'items',
  'cogs_total',
  'discount_total',
  'promotion_discount',
  'service_charge_total',
  'cashier_name',
  'order_type',
  'table_name',
  'payment_status',
  'payment_method',
] as const;

type SoldOrder = Pick<OrderRow, (typeof COLUMNS)[number]> & { branch_id?: string | number | null };

type LedgerWindow = {
  /** A condition over the orders `o`. */
  where?: string;
  params?: SqlValue[];
  /** Minutes from the shop's clock to UTC; null where the server stands in the shop. */
  tzOffsetMin?: number | null;
  withLines?: boolean;
};

type ProfitLedger = { taxRate: number; records: LedgerRecord[] };

/**
 * What the sales of a window earned, net of tax. A refund lowers the sale it belongs to, whenever it was
 * given; a bill that is still open has earned nothing yet.
 */
export async function buildProfitLedger(db: Driver, window: LedgerWindow = {}): Promise<ProfitLedger> {
  const { where = '1 = 1', params = [], tzOffsetMin = null, withLines = false } = window;
  const taxRate = await getTaxRate(db);
  const rates = await orderTaxRates(db);
  const columns = (await hasColumn(db, 'orders', 'branch_id')) ? [...COLUMNS, 'branch_id'] : COLUMNS;
  const counted = `(${where}) AND o.status != 'Cancelled' AND ${COUNTED_SALE_SQL}`;
  const orders = await db.all<SoldOrder>(
    `SELECT ${columns.map(column => `o.${column}`).join(', ')} FROM orders o WHERE ${counted}`,
    params,
  );
  const returns = orders.length > 0 ? await returnsByOrder(db, counted, params) : undefined;

  const records = orders.map(order => {
    const ratePct = rates.perBranch ? rates.rateOf(order) : taxRate;
    const profit = allocateOrderProfit({
      total: order.total,
      tax: orderEmbeddedTax(order.total, order.items, ratePct),
      serviceCharge: order.service_charge_total,
      cogsTotal: order.cogs_total,
      items: order.items,
      returns: returns?.get(order.id),
      ratePct,
    });
    const record = recordOf(order, profit, tzOffsetMin);
    if (!withLines) record.lines = undefined;
    return record;
  });
  return { taxRate, records };
}

function recordOf(order: SoldOrder, profit: ProfitRecord, tzOffsetMin: number | null): LedgerRecord {
  const date = isoText(order.date);
  const local = localParts(date, tzOffsetMin);
  const discount = numberOf(order.discount_total) + numberOf(order.promotion_discount);
  return {
    id: order.id,
    order_seq: order.order_seq,
    date,
    ymd: local?.ymd ?? '',
    dow: local?.dow ?? null,
    hour: local?.hour ?? null,
    cashier_name: order.cashier_name ?? '',
    order_type: order.order_type ?? '',
    table_name: order.table_name ?? '',
    payment_status: order.payment_status ?? '',
    payment_method: order.payment_method ?? '',
    branch_id: String(order.branch_id ?? ''),
    discount,
    discounted: discount > 0.0005,
    returned: profit.refund_gross > 0.0005,
    unpaid: order.payment_status === 'unpaid',
    loss: profit.profit < LOSS,
    // Last: with the spread in front, a year of sales takes V8 twenty times as long.
    ...profit,
  };
}

/** PostgreSQL's driver may answer a time as a date. */
const isoText = (date: unknown) => (date instanceof Date ? date.toISOString() : String(date ?? ''));

async function returnsByOrder(
  db: Driver,
  counted: string,
  params: SqlValue[],
): Promise<Map<string, ReturnRow[]>> {
  const rows = await db.all<ReturnRow & { order_id: string }>(
    `SELECT r.order_id, r.amount, r.items FROM order_returns r JOIN orders o ON o.id = r.order_id
      WHERE ${counted}`,
    params,
  );
  return groupedBy(rows, row => row.order_id);
}
