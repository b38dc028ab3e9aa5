import { drainLedgerEvents } from '../server/cloud/ledger/push';
import { leg } from '../server/cloud/leg';
import { settleMeals } from './meals/redeem';

/** Sales and drawers go up. A void that came before its meal's order was named would give no meal back. */
export const salesPush = leg(async db => {
  await settleMeals(db);
  return drainLedgerEvents(db);
}, '[Ledger push] sweep error:');
