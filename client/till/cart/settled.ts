import { lineIsTaxable } from '../../../shared/money/lines';
import { channelPrice, modifiersTotal } from '../../../shared/money/prices';
import type { Product } from '../product';
import { type CartLine, isPricedByChannel } from './line';
import { hasCourses } from './sale';
import { type CartState, type CartView, channelOf, defaultOf } from './view';

/**
 * Brings the lines into line with the channel's prices, with how the shop's prices are taxed, and with where the
 * order is eaten: later courses wait until they are called for at a table, and at the counter nobody would.
 */
export function settled(state: CartState): CartState {
  const channelId = channelOf(state)?.id;
  const defaultId = defaultOf(state.channels)?.id;
  const { items: before, activeTable } = state.sale;
  const items = before.map(line => {
    const served = hasCourses(activeTable) ? line : atOnce(line);
    return taxStamped(repriced(served, channelId, defaultId), state.rules.pricesIncludeTax);
  });
  const changed = items.some((line, index) => line !== before[index]);
  return changed ? { ...state, sale: { ...state.sale, items } } : state;
}

const atOnce = (line: CartLine): CartLine =>
  line.course === undefined || line.sent ? line : { ...line, course: undefined };

function repriced(line: CartLine, channelId: string | undefined, defaultId: string | undefined): CartLine {
  if (!isPricedByChannel(line)) return line;
  const { listPrice = line.basePrice, prices } = line;
  const basePrice = channelPrice({ price: listPrice, prices }, channelId, defaultId);
  if (basePrice === line.basePrice) return line;
  return { ...line, basePrice, price: basePrice + modifiersTotal(line.modifiers) };
}

function taxStamped(line: CartLine, pricesIncludeTax: boolean): CartLine {
  const inclusive = pricesIncludeTax && lineIsTaxable(line);
  if (line.sent || Boolean(line.price_includes_tax) === inclusive) return line;
  return { ...line, price_includes_tax: inclusive ? 1 : 0 };
}

export const atChannelPrice = (
  product: Product,
  { selectedChannelId, defaultChannelId }: CartView,
): Product => ({
  ...product,
  price: channelPrice(product, selectedChannelId, defaultChannelId),
});
