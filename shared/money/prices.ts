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

/** What the chosen options add to the price of one unit. */
export function modifiersTotal(options: { price?: number | null }[] | null | undefined): number {
  return (options ?? []).reduce((sum, { price }) => sum + numberOf(price), 0);
}
