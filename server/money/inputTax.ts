import { inputTaxRate } from '../../shared/purchasing/invoiceTax';
import type { Driver } from '../db/contract';
import { getSettings } from '../settings/record';

/** The percent of a supplier's tax invoice that names none. */
export async function getInputTaxRate(db: Driver): Promise<number> {
  return inputTaxRate(await getSettings(db, ['tax_rate']));
}
