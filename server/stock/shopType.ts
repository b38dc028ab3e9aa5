import { type BusinessType, normalizeBusinessType } from '../../shared/businessTypes';
import type { Driver } from '../db/contract';
import { getSettings } from '../settings/record';

export async function getBusinessType(db: Driver): Promise<BusinessType> {
  return normalizeBusinessType((await getSettings(db, ['business_type'])).business_type);
}

/** Where every product is stocked as itself; all others count raw materials. */
export const isSupermarket = (businessType: unknown) => businessType === 'supermarket';
