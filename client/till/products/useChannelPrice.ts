import { useCallback } from 'react';
import { numberOf } from '../../../shared/money/fils';
import { channelPrice, type PricedProduct } from '../../../shared/money/prices';
import { useCart } from '../cart/useCart';

/** What a product costs on the sales channel that is being sold on. */
export function useChannelPrice(): (product: PricedProduct) => number {
  const selectedId = useCart(cart => cart.selectedChannelId);
  const defaultId = useCart(cart => cart.defaultChannelId);
  return useCallback(
    product => numberOf(channelPrice(product, selectedId, defaultId)),
    [selectedId, defaultId],
  );
}
