import type { Driver, Transaction } from '../db/contract';
import type { CashierRow } from '../db/rows';

type Except = { exceptCashier?: string; exceptScreen?: string; exceptWaiter?: string };

/**
 * Which login a PIN already opens, so that no PIN opens two. A disabled employee's PIN is free again; a
 * disabled screen's or waiter's is not.
 */
export async function pinTaken(
  tx: Transaction,
  pinHash: string,
  { exceptCashier = '', exceptScreen = '', exceptWaiter = '' }: Except = {},
): Promise<'cashier' | 'screen' | 'waiter' | ''> {
  await tx.seqLock('pins', 'business');
  const cashier = await tx.get(
    'SELECT id FROM cashiers WHERE active = 1 AND pin_hash = ? AND id <> ?',
    pinHash,
    exceptCashier,
  );
  if (cashier) return 'cashier';
  if (await holdsPin(tx, 'kds_screens', pinHash, exceptScreen)) return 'screen';
  if (await holdsPin(tx, 'waiter_accounts', pinHash, exceptWaiter)) return 'waiter';
  return '';
}

/** The employee whom this PIN signs in. */
export const accountWithPin = (db: Driver, pinHash: string) =>
  db.get<CashierRow>('SELECT * FROM cashiers WHERE active = 1 AND pin_hash = ?', pinHash);

async function holdsPin(
  db: Driver,
  table: 'kds_screens' | 'waiter_accounts',
  pinHash: string,
  except: string,
): Promise<boolean> {
  return (
    (await db.get(`SELECT id FROM ${table} WHERE pin_hash = ? AND id <> ?`, pinHash, except)) !== undefined
  );
}
