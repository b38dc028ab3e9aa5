import { groupedBy } from '../../shared/groupedBy';
import type {
  GuestOrderReply,
  GuestOrderRequest,
  ServiceCallReply,
  ServiceCallRequest,
} from '../../shared/guestOrders';
import { r3, sumOf } from '../../shared/money/fils';
import { isPickupOrDelivery } from '../../shared/orders/board';
import type { OrderLine } from '../../shared/orders/lines';
import { type ScopedProduct, withBranchPrice } from '../catalog/branches';
import { optionIsSoldOut } from '../catalog/soldOut';
import { nowIso, sqliteTime } from '../clock';
import { allByIds } from '../db/bulk';
import type { Driver, Transaction } from '../db/contract';
import { insertRow } from '../db/row';
import type { ModifierGroupRow, ModifierOptionRow, ProductRow } from '../db/rows';
import { readChoice, readFields, readList, readNumber, readPhone, readText, type Sent } from '../http/body';
import { forCallers, httpError } from '../http/errors';
import { isDots } from '../ids';
import { priceGuestRound } from '../orders/rounds';
import { activeTable } from '../seating/occupancy';
import { getSettings } from '../settings/record';
import { getConfig } from './config';
import { refuseFlooding } from './flood';
import { isTooOld } from './inbox';
import { guestProducts } from './snapshot';

// The pull drops a request that is answered 4xx, so only what will never change is refused here.

/** More than any table orders at once. Every screen reads the orders that wait, every few seconds. */
const MOST_LINES = 100;
const MOST_LINES_AND_OPTIONS = 250;

/** What the guest sees on the phone, such as L-011. The same at every retry of the cloud's operation. */
export function trackingCode(sequence: unknown): string {
  const number = Math.abs(Math.trunc(Number(sequence))) || 0;
  const digits = number.toString(36).toUpperCase().slice(-3).padStart(3, '0');
  return `${String.fromCharCode(65 + (number % 26))}-${digits}`;
}

async function tableOf(db: Driver, { table_id }: { table_id?: unknown }) {
  const table = await activeTable(db, readText(table_id));
  if (!table) throw httpError(400, 'Table not found or inactive.');
  return { table_id: table.id, table_name: table.name };
}

const homeOf = (fields: Sent<GuestOrderRequest>) => ({
  fulfillment: readChoice(fields.fulfillment, ['pickup', 'delivery']),
  customer_phone: readPhone(fields.customer_phone, 40),
  delivery_address: readText(fields.delivery_address, 300),
});

/** Files a request. No stock moves, no number is taken, nothing prints. */
export async function takeGuestOrder(
  tx: Transaction,
  fields: Sent<GuestOrderRequest>,
): Promise<GuestOrderReply> {
  const config = await getConfig(tx);
  const fromHome =
    isPickupOrDelivery({ fulfillment: readText(fields.fulfillment) }) ||
    (config.home_order_enabled && !readText(fields.table_id));
  if (!(fromHome ? config.home_order_enabled : config.self_order_enabled))
    throw httpError(403, forCallers('Self-ordering is not enabled on this terminal.'));
  const id = readText(fields.id, 64);
  if (!id || isDots(id)) throw httpError(400, forCallers('An order id is required.'));
  const filed = await tx.get<{ status: string }>('SELECT status FROM self_orders WHERE id = ?', id);
  if (filed) return { success: true, id, status: filed.status, duplicate: true };

  const destination = fromHome ? homeOf(fields) : await tableOf(tx, fields);
  const wanted = readList(fields.items);
  if (wanted.length === 0) throw httpError(400, forCallers('The order has no items.'));
  if (wanted.length > MOST_LINES)
    throw httpError(400, forCallers(`An order has at most ${MOST_LINES} lines.`));
  const lines = await linesOf(
    tx,
    wanted.map(item => readFields<WantedDish>(item)),
  );
  if (lines.length === 0)
    throw httpError(400, forCallers('None of the ordered items are available any more.'));
  if (lines.length + sumOf(lines.map(({ modifiers }) => modifiers?.length ?? 0)) > MOST_LINES_AND_OPTIONS)
    throw httpError(400, forCallers('The order has too many options.'));

  const tableId = 'table_id' in destination ? destination.table_id : '';
  const { total } = await priceGuestRound(tx, lines, tableId);
  const placed_at = readText(fields.placed_at) || nowIso();
  const status = isTooOld(placed_at, config) ? 'expired' : 'pending';
  if (status === 'pending') await refuseFlooding(tx, destination, config);
  await insertRow(tx, 'self_orders', {
    id,
    code: readText(fields.code, 12),
    ...destination,
    items: JSON.stringify(lines),
    total,
    note: readText(fields.note, 300),
    customer_name: readText(fields.customer_name, 60),
    status,
    placed_at,
    received_at: sqliteTime(),
  });
  return { success: true, id, status, total };
}

type WantedDish = GuestOrderRequest['items'][number];
type Dish = Pick<ProductRow, 'id' | 'name' | 'category' | 'price'>;
const dishOf = (product: ScopedProduct): Dish => {
  const { id, name, category, price } = withBranchPrice(product);
  return { id, name, category, price };
};
type OfferedOption = Pick<ModifierOptionRow, 'id' | 'name' | 'price' | 'group_id'> &
  Pick<ModifierGroupRow, 'group_type' | 'required'> & { product_id: string; group_name: string };

/** Names and prices are the catalog's, never the phone's. What has left the menu is left out. */
async function linesOf(db: Driver, wanted: Sent<WantedDish>[]): Promise<OrderLine[]> {
  const ids = wanted.map(item => readText(item.id));
  const { columns, from, where } = await guestProducts(db);
  const dishes = await allByIds<ScopedProduct>(
    db,
    ids,
    ids => `SELECT ${columns} FROM ${from} WHERE products.id IN (${ids}) AND ${where}`,
  );
  const isSoldOut = await optionIsSoldOut(db);
  const options = await allByIds<OfferedOption>(
    db,
    ids,
    ids => `SELECT l.product_id, o.id, o.name, o.price, o.group_id, g.name AS group_name, g.group_type, g.required
              FROM product_modifier_groups l
              JOIN modifier_groups g ON g.id = l.group_id
              JOIN modifier_options o ON o.group_id = g.id
             WHERE l.product_id IN (${ids}) AND NOT ${isSoldOut}`,
  );
  const { modifiers_enabled } = await getSettings(db, ['modifiers_enabled']);
  const dishById = new Map(dishes.map(dish => [dish.id, dishOf(dish)]));
  const optionsOf = groupedBy(options, option => option.product_id);
  return wanted.flatMap((item, at) => {
    const dish = dishById.get(ids[at]!);
    const quantity = Math.trunc(readNumber(item.quantity));
    if (!dish || !(quantity >= 1 && quantity <= 99)) return [];
    const offered = optionsOf.get(dish.id) ?? [];
    const picked = pickedOptions(offered, item.modifiers);
    // Without the pick that the menu asks for, the dish would cost too little.
    if (modifiers_enabled && lacksRequiredPick(offered, picked)) return [];
    return [lineOf(dish, quantity, picked)];
  });
}

/** Each option once, and one of a group that is a choice. */
function pickedOptions(offered: OfferedOption[], asked: unknown): OfferedOption[] {
  const ids = new Set(readList(asked).map(option => readText(readFields<{ id: string }>(option).id)));
  const chosenFrom = new Set<string>();
  return [...ids].flatMap(id => {
    const option = offered.find(option => option.id === id);
    if (!option || chosenFrom.has(option.group_id)) return [];
    if (option.group_type === 'choice') chosenFrom.add(option.group_id);
    return [option];
  });
}

/** The menu shows no group whose price the cashier types. */
const lacksRequiredPick = (offered: OfferedOption[], picked: OfferedOption[]): boolean =>
  offered.some(
    ({ required, group_type, group_id }) =>
      required && group_type !== 'variable' && !picked.some(option => option.group_id === group_id),
  );

function lineOf(dish: Dish, quantity: number, picked: OfferedOption[]): OrderLine {
  const price = r3(dish.price + sumOf(picked.map(option => option.price)));
  if (picked.length === 0) return { ...dish, price, quantity };
  const modifiers = picked.map(({ id, name, price, group_name, group_type }) => ({
    id,
    name,
    price,
    group_name,
    group_type,
    // The inbox reads `name`; the kitchen and the stock read these two.
    option_id: id,
    option_name: name,
  }));
  return { ...dish, price, quantity, basePrice: dish.price, modifiers };
}

/** A guest who taps three times is one call. */
export async function takeCall(tx: Transaction, fields: Sent<ServiceCallRequest>): Promise<ServiceCallReply> {
  if (!(await getConfig(tx)).waiter_call_enabled)
    throw httpError(403, forCallers('Waiter calls are not enabled on this terminal.'));
  const id = readText(fields.id, 64);
  if (!id || isDots(id)) throw httpError(400, forCallers('A call id is required.'));
  if (await tx.get('SELECT id FROM service_calls WHERE id = ?', id))
    return { success: true, id, duplicate: true };
  const table = await tableOf(tx, fields);
  await tx.seqLock(`call:${table.table_id}`);
  const open = await tx.get<{ id: string }>(
    "SELECT id FROM service_calls WHERE status = 'open' AND table_id = ?",
    table.table_id,
  );
  if (open) return { success: true, id: open.id, merged: true };
  await insertRow(tx, 'service_calls', {
    id,
    ...table,
    kind: readChoice(fields.kind, ['waiter', 'bill']),
    placed_at: readText(fields.placed_at) || nowIso(),
    created_at: sqliteTime(),
  });
  return { success: true, id };
}
