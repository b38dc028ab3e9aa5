import { type ReactNode, useState } from 'react';
import { createCart } from './cart';
import { CartValue } from './useCart';
import { useShopRules } from './useShopRules';

/** The sale being rung up, for every page of the shop: it lasts while the cashier looks elsewhere. */
export function CartProvider({ children }: { children: ReactNode }) {
  const [cart] = useState(createCart);
  useShopRules(cart.actions);
  return <CartValue value={cart}>{children}</CartValue>;
}
