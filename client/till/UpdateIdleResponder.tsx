import { useEffect, useRef } from 'react';
import { type DesktopBridge, desktopBridge } from '../app/device/desktop';
import { useCart } from './cart/useCart';
import { useShift } from './shift/shiftClient';

/** Tells the desktop shell whether an update may restart it now. */
export function UpdateIdleResponder() {
  const onQuery = desktopBridge()?.onUpdateIdleQuery;
  return onQuery && <Responder onQuery={onQuery} />;
}

function Responder({ onQuery }: { onQuery: NonNullable<DesktopBridge['onUpdateIdleQuery']> }) {
  const cartEmpty = useCart(cart => cart.items.length === 0 && !cart.activeTable);
  const { current, loading } = useShift();
  const facts = { cartEmpty, shiftOpen: loading || current !== null };
  const latest = useRef(facts);
  latest.current = facts;
  useEffect(() => onQuery(() => latest.current), [onQuery]);
  return null;
}
