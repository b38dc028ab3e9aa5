import { isOneOf } from '../oneOf';

/** The methods that every shop has; they are no rows of its own list. */
export const BUILTIN_PAYMENT_METHODS = ['Cash', 'Card', 'Wallet'] as const;
export type BuiltinPaymentMethod = (typeof BUILTIN_PAYMENT_METHODS)[number];

/** Those of them whose money goes into the drawer. */
export const BUILTIN_CASH_METHODS = ['Cash'] as const;

/**
 * What a method of the shop's own means: money into the drawer; received, but not into the drawer; or nothing
 * received, the bill closes and is owed on the method's settlement account.
 */
const PAYMENT_KINDS = ['cash', 'paid', 'receivable'] as const;
export type PaymentKind = (typeof PAYMENT_KINDS)[number];

/** Labels under which the books file bills that no method paid alone. A method of that name would mix with them. */
const RESERVED_PAYMENT_LABELS = [
  'Credit',
  'ChannelCredit',
  'Mixed',
  'subscription',
  'subscription_purchase',
] as const;

export const isBuiltinMethod = isOneOf(BUILTIN_PAYMENT_METHODS);
export const isPaymentKind = isOneOf(PAYMENT_KINDS);
export const isReservedLabel = isOneOf(RESERVED_PAYMENT_LABELS);
