import { useEffect, useEffectEvent } from 'react';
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
  const answer = useEffectEvent(() => ({ cartEmpty, shiftOpen: loading || current !== null }));
  useEffect(() => onQuery(() => answer()), [onQuery]);
  return null;
}
