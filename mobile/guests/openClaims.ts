import { randomUUID } from 'node:crypto';
import type { Driver } from '../../server/db/contract';
import { insertValues } from '../../server/db/row';
import { ownTable } from '../store/ownTable';

/*
 * A claim is written down before it is sent and stays until the cloud's answer is stored. Sent again under the same
 * `claim_id`, a claim that had won gets its order again, so a lost reply or a power cut loses no guest's order.
 */

type OpenClaim = { id: string; claim_id: string; cashier_name: string };

const ensureTable = ownTable(
  'mobile_open_claims',
  `
  id TEXT PRIMARY KEY -- the guest order's
  claim_id TEXT NOT NULL
  cashier_name TEXT NOT NULL
  `,
);

export async function openClaims(db: Driver): Promise<OpenClaim[]> {
  await ensureTable(db);
  return db.all<OpenClaim>('SELECT id, claim_id, cashier_name FROM mobile_open_claims');
}

/** Gives the id of the order's open claim, a new one when it has none. */
export async function openClaim(db: Driver, id: string, cashierName: string): Promise<string> {
  const open = (await openClaims(db)).find(claim => claim.id === id);
  if (open) return open.claim_id;
  const claim_id = randomUUID();
  await insertValues(db, 'mobile_open_claims', { id, claim_id, cashier_name: cashierName });
  return claim_id;
}

export const closeClaim = (db: Driver, id: string) =>
  db.run('DELETE FROM mobile_open_claims WHERE id = ?', id);
