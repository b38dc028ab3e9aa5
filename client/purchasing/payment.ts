import { type PaidFrom, paidFromOf } from '../../shared/money/paidFrom';
import type { BuiltinPaymentMethod } from '../../shared/money/paymentMethods';

/** How goods are paid when they are received. */
export type ReceiptPayment = { paid: boolean; method: BuiltinPaymentMethod; paidFrom: PaidFrom };

/** Without a supplier there is no account to put them on. */
export const usualPayment = (hasSupplier: boolean): ReceiptPayment => ({
  paid: !hasSupplier,
  method: 'Cash',
  paidFrom: 'external',
});

export const paymentBody = ({ paid, method, paidFrom }: ReceiptPayment) => ({
  paid,
  method,
  paid_from: paidFromOf(paidFrom, method),
});
