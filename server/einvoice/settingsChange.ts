import type { Driver } from '../db/contract';
import type { Settings } from '../settings/columns';
import { getSettings } from '../settings/record';
import { isProduction } from './settings';
import { forgetTestFilings } from './testMode';

/** Call it in the transaction that saves settings, before they are written. */
export async function beforeSettingsChange(db: Driver, settings: Partial<Settings>): Promise<void> {
  if (!Object.keys(settings).some(name => name.startsWith('jofotara_'))) return;
  await startAttemptsAnew(db);
  const before = await getSettings(db, ['jofotara_enabled', 'jofotara_env']);
  const after = { ...before, ...settings };
  const isSwitched =
    after.jofotara_enabled !== before.jofotara_enabled || after.jofotara_env !== before.jofotara_env;
  const inTestMode = after.jofotara_enabled && !isProduction(after);
  if (isSwitched && !inTestMode) await forgetTestFilings(db);
}

/** What was refused under the old settings may be accepted under the new ones. */
async function startAttemptsAnew(db: Driver): Promise<void> {
  await db.run(
    `UPDATE orders SET jofotara_status = 'pending', jofotara_attempts = 0
      WHERE jofotara_status IN ('pending', 'failed') AND jofotara_attempts > 0`,
  );
  await db.run(
    "UPDATE order_returns SET jofotara_attempts = 0 WHERE jofotara_status = 'pending' AND jofotara_attempts > 0",
  );
}
