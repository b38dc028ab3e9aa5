import type { Transaction } from '../db/contract';
import type { Settings } from '../settings/columns';
import { getSettings } from '../settings/record';
import { isProduction } from './settings';
import { forgetTestFilings } from './testMode';

/** Call it before the settings are written. */
export async function beforeSettingsChange(tx: Transaction, settings: Partial<Settings>): Promise<void> {
  if (!Object.keys(settings).some(name => name.startsWith('jofotara_'))) return;
  await startAttemptsAnew(tx);
  const before = await getSettings(tx, ['jofotara_enabled', 'jofotara_env']);
  const after = { ...before, ...settings };
  const isSwitched =
    after.jofotara_enabled !== before.jofotara_enabled || after.jofotara_env !== before.jofotara_env;
  const inTestMode = after.jofotara_enabled && !isProduction(after);
  if (isSwitched && !inTestMode) await forgetTestFilings(tx);
}

/** What was refused under the old settings may be accepted under the new ones. */
async function startAttemptsAnew(tx: Transaction): Promise<void> {
  await tx.run(
    `UPDATE orders SET jofotara_status = 'pending', jofotara_attempts = 0
      WHERE jofotara_status IN ('pending', 'failed') AND jofotara_attempts > 0`,
  );
  await tx.run(
    "UPDATE order_returns SET jofotara_attempts = 0 WHERE jofotara_status = 'pending' AND jofotara_attempts > 0",
  );
}
