import { useEffect } from 'react';
import { HOUR_MS } from '../../../shared/durations';
import { createStore, useStore } from '../../app/store';

/** What a return left for the customer's next sale. It changes no bill: the cashier settles it by hand. */
export type ExchangeCredit = {
  amount: number;
  /** The printed number of the order that was returned. */
  orderRef: string;
  createdAt: number;
};

const KEY = 'tavlin_exchange_credit';
const CHECK_EVERY = 30_000;

const isExchangeCreditExpired = ({ createdAt }: ExchangeCredit): boolean =>
  !(createdAt > 0) || Date.now() - createdAt > HOUR_MS;

const credit = createStore<ExchangeCredit | null>(readExchangeCredit());

export function setExchangeCredit({ amount, orderRef }: Omit<ExchangeCredit, 'createdAt'>): void {
  const next = { amount, orderRef, createdAt: Date.now() };
  keep(next);
  credit.set(next);
}

export function clearExchangeCredit(): void {
  if (!credit.get()) return;
  keep(null);
  credit.set(null);
}

export function useExchangeCredit(): ExchangeCredit | null {
  useEffect(() => {
    const timer = setInterval(() => {
      const current = credit.get();
      if (current && isExchangeCreditExpired(current)) clearExchangeCredit();
    }, CHECK_EVERY);
    return () => clearInterval(timer);
  }, []);
  return useStore(credit);
}

/** The one that this window still has from before it was loaded again. */
function readExchangeCredit(): ExchangeCredit | null {
  try {
    const { amount, orderRef, createdAt } = JSON.parse(sessionStorage.getItem(KEY) ?? '{}') ?? {};
    const stored = { amount, orderRef, createdAt };
    const whole = amount > 0 && typeof orderRef === 'string' && typeof createdAt === 'number';
    if (whole && !isExchangeCreditExpired(stored)) return stored;
  } catch {
    // unreadable is as good as none
  }
  keep(null);
  return null;
}

/** Where the browser keeps nothing, the credit lasts until the page is loaded again. */
function keep(value: ExchangeCredit | null): void {
  try {
    if (value) sessionStorage.setItem(KEY, JSON.stringify(value));
    else sessionStorage.removeItem(KEY);
  } catch {
    // no return and no sale waits for this
  }
}
