import { useEffect, useLayoutEffect } from 'react';
import { desktopBridge } from '../../app/device/desktop';
import { isOnlineTill } from '../../app/device/onlineTill';
import { setSaleUnderWay } from '../../app/leaving/saleUnderWay';
import { isRenewing, keepForNextPage, leaveAll, leaveNothing, takeOver } from '../../app/renewal/renewal';
import { useCurrentCashier } from '../../app/session/CashierProvider';
import { serving } from '../../app/session/useSessionCheck';
import { shopSettings } from '../../app/shop/shopSettings';
import { kindOfShop } from '../../app/shop/useBusinessType';
import { locationShown } from '../../app/webAccount/shownLocation';
import { afterFrame } from '../afterFrame';
import type { Cart, CartActions } from './cart';
import { keepExchangeCredit, readExchangeCredit } from './exchangeCredit';
import type { CartSale } from './sale';

/** Long enough to read what the last customer gets back. */
const CHANGE_IN_SIGHT = 5000;

/** The lines stay for the next cashier. The manager's approval, with the PIN in it, was given to the one before. */
export function useApprovalEndsAtSignOut(cart: Cart): void {
  const cashier = useCurrentCashier();
  // biome-ignore lint/correctness/useExhaustiveDependencies: another cashier is what calls for it
  useLayoutEffect(() => {
    if (cart.view().discountApproval) cart.actions.setDiscountApproval(null);
  }, [cart, cashier]);
}

const KEY = 'cart';
/** The cart that was on the screen last. An error may have taken it from there. */
let shown: CartActions | undefined;
export const cartOnScreen = () => shown;
keepForNextPage(KEY, () => shown && { at: locationShown(), sale: shown.putAside() });

/** Until the settings have come, any cart may be such a one. */
const onlyManagerEmpties = ({ view }: Pick<Cart, 'view'>) =>
  view().items.length > 0 && (!shopSettings.get().value || kindOfShop().behavior.cartLock);

/**
 * The customer is still there when the program has loaded the page anew or drawn it anew: their sale goes on under its
 * old id, at its table. One of which nobody knows whether it was booked goes on whatever has ended the page, and so does
 * a locked cart.
 */
export function useCartOutlivesPage({ actions, view, subscribe }: Cart): void {
  useLayoutEffect(() => {
    const left = takeOver<{ at: string; sale: CartSale }>(KEY);
    let kept = readExchangeCredit();
    if (left?.at === locationShown()) actions.restoreCart(left.sale.comingBack ?? left.sale);
    else if (shown && shown !== actions) actions.restoreCart(shown.putAside());
    else if (kept) actions.restoreCart({ exchangeCredit: kept });
    shown = actions;

    let callOff = () => {};
    const leave = () => {
      callOff();
      const { inDoubt, comingBack, exchangeCredit } = view();
      if (exchangeCredit !== kept) keepExchangeCredit(exchangeCredit);
      kept = exchangeCredit;
      if (comingBack || inDoubt.length > 0) leaveAll();
      else if (onlyManagerEmpties({ view })) callOff = afterFrame(leaveAll);
      else leaveNothing();
    };
    leave();
    const stop = subscribe(leave);
    // The next page takes over nothing old, and the last line may have been.
    const leaveLocked = () => onlyManagerEmpties({ view }) && leaveAll();
    addEventListener('pagehide', leaveLocked);
    return () => {
      stop();
      callOff();
      removeEventListener('pagehide', leaveLocked);
    };
  }, [actions, view, subscribe]);
}

/**
 * The cart lives in the page alone. A shell shows no such question: its window would just refuse to close. There the
 * buttons that end the program ask themselves.
 */
export function useAskBeforeUnload(cart: Cart): void {
  useLayoutEffect(() => {
    function underWay() {
      const { items, clientOrderId: id, chargeTotal: total } = cart.view();
      return items.length > 0 ? { id, total, wouldBeLost: !onlyManagerEmpties(cart) } : null;
    }
    function ask(event: BeforeUnloadEvent) {
      const inShell = Boolean(desktopBridge()) || isOnlineTill();
      if (!inShell && !isRenewing() && underWay()?.wouldBeLost) event.preventDefault();
    }
    setSaleUnderWay(underWay);
    addEventListener('beforeunload', ask);
    return () => {
      setSaleUnderWay(() => null);
      removeEventListener('beforeunload', ask);
    };
  }, [cart]);
}

/** A cashier whose session has ended finishes the sale, and is signed out before the next one. */
export function useSignedInWhileServing(cart: Cart): void {
  useEffect(() => {
    let served: ReturnType<typeof setTimeout> | undefined;
    const stop = cart.subscribe(() => {
      clearTimeout(served);
      if (cart.view().items.length > 0) serving.set(true);
      else if (serving.get()) served = setTimeout(() => serving.set(false), CHANGE_IN_SIGHT);
    });
    return () => {
      stop();
      clearTimeout(served);
    };
  }, [cart]);
}
