import { BUILTIN_CASH_METHODS, isPlanSale } from '../../shared/money/paymentMethods';
import { type Driver, whereMissing } from '../db/contract';
import type { SaleTotals } from './sale';

/**
 * The methods whose money lies in the drawer. Past shifts keep their cash when the owner switches a method off,
 * so the inactive ones count as well.
 */
export async function drawerCashMethods(db: Driver): Promise<Set<string>> {
  const own = await db
    .all<{ name: string }>("SELECT name FROM payment_methods WHERE kind = 'cash'")
    .catch(whereMissing([]));
  return new Set([...BUILTIN_CASH_METHODS, ...own.map(({ name }) => name)]);
}

/** By which methods a sale was paid. That of a meal plan has no payments, as no drawer takes its money. */
export const paidBy = ({
  payment_method,
  total,
  payments,
}: SaleTotals): { method: string; amount: number }[] =>
  isPlanSale({ payment_method }) ? [{ method: payment_method, amount: total }] : payments;

/** The names of the channels whose sales are booked on a platform's account, by id. All others are in-house. */
export async function platformChannels(db: Driver): Promise<Map<string, string>> {
  const channels = await db
    .all<{ id: string; name: string }>(
      `SELECT c.id, c.name FROM sales_channels c LEFT JOIN settlement_accounts a ON a.id = c.settlement_account_id
        WHERE c.is_default = 0 AND COALESCE(a.type, '') != 'cash_drawer'`,
    )
    .catch(whereMissing([]));
  return new Map(channels.map(({ id, name }) => [id, name]));
}
