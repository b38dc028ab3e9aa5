import { r3, sumOf } from '../../../../shared/money/fils';
import { BUILTIN_PAYMENT_METHODS, type BuiltinPaymentMethod } from '../../../../shared/money/paymentMethods';
import type { PaymentPart } from '../../../../shared/orders/payments';
import { readNumber } from '../../../ui/typed';

/** What is typed beside each method. */
type SplitTexts = Record<BuiltinPaymentMethod, string>;

export const NOTHING_SPLIT: SplitTexts = { Cash: '', Card: '', Wallet: '' };

/** The parts of a bill, in the fixed order of the methods. */
export const splitParts = (texts: SplitTexts): PaymentPart[] =>
  BUILTIN_PAYMENT_METHODS.map(method => ({ method, amount: readNumber(texts[method]) ?? 0 })).filter(
    ({ amount }) => amount > 0,
  );

/** Below 0 when the parts come to more than the bill. */
export function splitBalance(total: number, parts: PaymentPart[]): { remaining: number; balanced: boolean } {
  const remaining = r3(total - sumOf(parts.map(({ amount }) => amount)));
  return { remaining, balanced: Math.abs(remaining) < 0.005 && parts.length > 0 };
}

/** What a method has to pay when the others pay what is typed; 0 when they pay it all. */
export function restFor(method: BuiltinPaymentMethod, total: number, texts: SplitTexts): number {
  const others = splitParts(texts).filter(part => part.method !== method);
  return Math.max(0, splitBalance(total, others).remaining);
}
