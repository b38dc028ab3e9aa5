import type { Driver } from '../db/contract';
import { withBranchPolicy } from '../sales/tax';
import type { Settings } from '../settings/columns';
import { getSettings } from '../settings/record';

const NAMES = [
  'business_name',
  'tax_rate',
  'jofotara_enabled',
  'jofotara_env',
  'jofotara_client_id',
  'jofotara_secret_key',
  'jofotara_invoice_type',
  'jofotara_income_sequence',
  'jofotara_seller_tin',
  'jofotara_seller_name',
] as const;

/** Holds the secret key: never log or answer it. */
export type FilingSettings = Pick<Settings, (typeof NAMES)[number]>;

export const filingSettings = async (db: Driver): Promise<FilingSettings> =>
  withBranchPolicy(db, await getSettings(db, NAMES));

export const isProduction = ({ jofotara_env }: FilingSettings) => jofotara_env === 'prod';

export const hasCredentials = ({ jofotara_client_id, jofotara_secret_key }: FilingSettings) =>
  Boolean(jofotara_client_id && jofotara_secret_key);
