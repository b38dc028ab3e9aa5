import { isMealPlanMethod, type PaymentKind } from '../../../shared/money/paymentMethods';
import {
  describePaymentMethod,
  normalizePayments,
  type PaymentMethod,
  type PaymentPart,
} from '../../../shared/orders/payments';
import { readText } from '../../http/body';
import { httpError } from '../../http/errors';

/** `none`: nothing was captured yet; `credit`: on the customer's account; `meal`: prepaid with a plan. */
export type SaleMethod = { name: string; kind: PaymentKind | 'none' | 'credit' | 'meal' };

/** How a sale says it is paid. What names no method is money in the drawer, and a name that is none is refused. */
export function methodOfSale(sent: unknown, methods: PaymentMethod[]): SaleMethod {
  if (sent === '') return { name: '', kind: 'none' };
  if (sent === 'Credit') return { name: sent, kind: 'credit' };
  // A plan is not sold here; a till may have edited one since.
  if (isMealPlanMethod(sent)) return { name: sent, kind: 'meal' };
  return namedMethod(sent, methods) ?? { name: 'Cash', kind: 'cash' };
}

/** The method that is meant; null where none is named: "Mixed" is how a bill is filed that several have paid. */
export function namedMethod(sent: unknown, methods: PaymentMethod[]) {
  const method = describePaymentMethod(sent, methods);
  if (method || !readText(sent) || sent === 'Mixed') return method;
  throw httpError(400, 'A valid payment method (or split) is required.', 'bad_payments');
}

export type SalePayment = {
  /** The method under which the order is filed. */
  label: string;
  parts: PaymentPart[];
};

/** What a paid sale took, by method. */
export function paymentOf(
  { name, kind }: SaleMethod,
  payments: unknown,
  total: number,
  methods: PaymentMethod[],
): SalePayment {
  const split = normalizePayments(payments, total, methods);
  if (split && 'error' in split) throw httpError(400, split.error);
  if (split) return { label: split.label, parts: split.rows };
  if (kind === 'meal') return { label: name, parts: [] };
  // Money that nobody named went into the drawer.
  const label = name || 'Cash';
  return { label, parts: [{ method: label, amount: total }] };
}
