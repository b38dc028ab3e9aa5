import type { MenuProduct } from '../../../shared/catalog/products';
import { lineIsTaxable } from '../../../shared/money/lines';
import { channelPrice, modifiersTotal } from '../../../shared/money/prices';
import { type CartLine, isPricedByChannel } from './line';
import { type CartState, type CartView, channelOf, defaultOf } from './view';

/** Brings the lines into line with the channel's prices, and with how the shop's prices are taxed. */
export function repriceLines(state: CartState): CartState {
  const channelId = channelOf(state)?.id;
  const defaultId = defaultOf(state.channels)?.id;
  const { items: before } = state.sale;
  const items = before.map(line =>
    taxStamped(repriced(line, channelId, defaultId), state.rules.pricesIncludeTax),
  );
  const changed = items.some((line, index) => line !== before[index]);
  return changed ? { ...state, sale: { ...state.sale, items } } : state;
}

function repriced(line: CartLine, channelId: string | undefined, defaultId: string | undefined): CartLine {
  if (!isPricedByChannel(line)) return line;
  const { listPrice = line.basePrice, prices } = line;
  const basePrice = channelPrice({ price: listPrice, prices }, channelId, defaultId);
  if (basePrice === line.basePrice) return line;
  return { ...line, basePrice, price: basePrice + modifiersTotal(line.modifiers) };
}

function taxStamped(line: CartLine, pricesIncludeTax: boolean): CartLine {
  const inclusive = pricesIncludeTax && lineIsTaxable(line);
  if (Boolean(line.price_includes_tax) === inclusive) return line;
  return { ...line, price_includes_tax: inclusive ? 1 : 0 };
}

export const atChannelPrice = (
  product: MenuProduct,
  { selectedChannelId, defaultChannelId }: CartView,
): MenuProduct => ({
  ...product,
  price: channelPrice(product, selectedChannelId, defaultChannelId),
});
