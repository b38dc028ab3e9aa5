import type { Driver } from '../server/db';
import { readFields } from '../server/http/body';
import { parseJson } from '../shared/json';

/** For what a café has off at first. */
export async function switchOn(db: Driver, ...names: string[]): Promise<void> {
  const settings = await db.get<{ features: string | null }>('SELECT features FROM business_settings');
  const features = readFields(parseJson(settings?.features));
  const on = Object.fromEntries(names.map(name => [name, true]));
  await db.run('UPDATE business_settings SET features = ?', JSON.stringify({ ...features, ...on }));
}
