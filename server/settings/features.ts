import { type Features, resolveFeatures } from '../../shared/features';
import type { Driver } from '../db/contract';
import { getSettings } from './record';

/** Which modules this shop uses. Read anew each time, so that a change holds for the next request. */
export async function getFeatures(db: Driver): Promise<Features> {
  const { business_type, features } = await getSettings(db, ['business_type', 'features']);
  return resolveFeatures(business_type, features);
}
