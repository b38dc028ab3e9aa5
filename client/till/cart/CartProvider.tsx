import { type ReactNode, useEffect, useState } from 'react';
import { createCart } from './cart';
import { showToCustomer } from './customerDisplay';
import { CartValue } from './useCart';
import {
  useApprovalEndsAtSignOut,
  useAskBeforeUnload,
  useCartOutlivesPage,
  useSignedInWhileServing,
} from './useCartGuards';
import { useShopKind, useShopRules } from './useShopRules';

/** The sale being rung up, for every page of the shop: it lasts while the cashier looks elsewhere. */
export function CartProvider({ children }: { children: ReactNode }) {
  const [cart] = useState(createCart);
  useShopRules(cart.actions);
  useShopKind();
  useApprovalEndsAtSignOut(cart);
  useAskBeforeUnload(cart);
  useSignedInWhileServing(cart);
  useCartOutlivesPage(cart);
  useEffect(() => showToCustomer(cart), [cart]);
  return <CartValue value={cart}>{children}</CartValue>;
}
