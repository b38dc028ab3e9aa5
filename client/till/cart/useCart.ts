import { createContext, use, useSyncExternalStore } from 'react';
import type { Cart, CartActions } from './cart';
import type { CartView } from './view';

export const CartValue = createContext<Cart | null>(null);

function useCartStore(): Cart {
  const cart = use(CartValue);
  if (!cart) throw new Error('useCart must be used within a CartProvider');
  return cart;
}

/**
 * What the cart holds and comes to. With `select` the screen is drawn anew only when that part changes; it
 * must answer a part as it stands, not a new object.
 */
export function useCart(): CartView;
export function useCart<Part>(select: (cart: CartView) => Part): Part;
export function useCart(select: (cart: CartView) => unknown = cart => cart): unknown {
  const { view, subscribe } = useCartStore();
  return useSyncExternalStore(subscribe, () => select(view()));
}

/** Everything that can be done to the cart. It never changes, so who only adds is never drawn anew. */
export const useCartActions = (): CartActions => useCartStore().actions;
