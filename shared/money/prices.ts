import { numberOf } from './fils';

export type PricedProduct = {
  price: number;
  /** The price by sales channel; a channel without an entry sells at the default channel's. */
  prices?: Record<string, number | null | undefined> | null;
};

export function channelPrice(
  { price, prices }: PricedProduct,
  channelId: string | null | undefined,
  defaultChannelId: string | null | undefined,
): number {
  const on = (id: string | null | undefined) => (id ? prices?.[id] : null);
  return on(channelId) ?? on(defaultChannelId) ?? price;
}

/** A product's new price, for the channels that charged the old one. A delivery app's price is its own. */
export function repricedChannels({ price, prices }: PricedProduct, newPrice: number): Record<string, number> {
  const following = Object.keys(prices ?? {}).filter(id => prices![id] === price && price !== newPrice);
  return Object.fromEntries(following.map(id => [id, newPrice]));
}

/** What the chosen options add to the price of one unit. */
export function modifiersTotal(options: { price?: number | null }[] | null | undefined): number {
  return (options ?? []).reduce((sum, { price }) => sum + numberOf(price), 0);
}
