import type { Transaction } from '../server/db/contract';
import { readFields } from '../server/http/body';
import { parseJson } from '../shared/json';

/** For what a café has off at first. */
export async function switchOn(tx: Transaction, ...names: string[]): Promise<void> {
  const settings = await tx.get<{ features: string | null }>('SELECT features FROM business_settings');
  const features = readFields(parseJson(settings?.features));
  const on = Object.fromEntries(names.map(name => [name, true]));
  await tx.run('UPDATE business_settings SET features = ?', JSON.stringify({ ...features, ...on }));
}
