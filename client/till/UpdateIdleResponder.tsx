import { useEffect, useRef } from 'react';
import { desktopBridge } from '../app/desktop';
import { useCart } from './cart/useCart';
import { useShift } from './shift/shiftClient';

/** Tells the desktop shell whether an update may restart it. What is not known yet counts as busy. */
export function UpdateIdleResponder() {
  const cartEmpty = useCart(cart => cart.items.length === 0);
  const { current, loading } = useShift();
  const facts = useRef({ cartEmpty: false, shiftOpen: true });
  facts.current = { cartEmpty, shiftOpen: loading || current !== null };
  useEffect(() => desktopBridge()?.onUpdateIdleQuery?.(() => facts.current), []);
  return null;
}
