import { groupedBy } from '../../shared/groupedBy';
import type { GuestOrderRequest } from '../../shared/guestOrders';
import { r3, sumOf } from '../../shared/money/fils';
import type { OrderLine } from '../../shared/orders/lines';
import { type ScopedProduct, withBranchPrice } from '../catalog/branches';
import { optionIsSoldOut } from '../catalog/soldOut';
import { allByIds } from '../db/bulk';
import type { Driver } from '../db/contract';
import type { ModifierGroupRow, ModifierOptionRow, ProductRow } from '../db/rows';
import { readFields, readList, readNumber, readText } from '../http/body';
import { getSettings } from '../settings/record';
import { guestProducts } from './snapshot';

type WantedDish = GuestOrderRequest['items'][number];
type Dish = Pick<ProductRow, 'id' | 'name' | 'category' | 'price'>;
const dishOf = (product: ScopedProduct): Dish => {
  const { id, name, category, price } = withBranchPrice(product);
  return { id, name, category, price };
};
type OfferedOption = Pick<ModifierOptionRow, 'id' | 'name' | 'price' | 'group_id'> &
  Pick<ModifierGroupRow, 'group_type' | 'required'> & { product_id: string; group_name: string };

/** Names and prices are the catalog's, never the phone's. What has left the menu is left out. */
export async function orderedLines(db: Driver, sent: unknown[]): Promise<OrderLine[]> {
  const wanted = sent.map(item => readFields<WantedDish>(item));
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
