import type { BarcodeLookupReply } from '../../../shared/catalog/productRequests';
import type { MenuProduct } from '../../../shared/catalog/products';
import { api } from '../../app/api';
import { scaleItemIndexOf } from './barcodeIndex';
import { barcodeDigits, type WeighedBarcodeRules } from './scaleLabel';

/** Undefined when there is none; 'failed' when the server could not be asked. */
export type Found<T> = T | 'failed' | undefined;

export async function lookupBarcode(code: string): Promise<Found<MenuProduct>> {
  const query = new URLSearchParams({ barcode: code });
  const answer = await askTwice<BarcodeLookupReply>(`/api/products/lookup?${query}`);
  return answer === 'failed' ? answer : answer?.product;
}

/**
 * The catalog may hold a scale's item code with all, some or none of the zeros in front, or as a whole label.
 */
export async function lookupScaleItem(
  itemCode: string,
  rules: WeighedBarcodeRules,
): Promise<Found<MenuProduct>> {
  const zeros = /^0*(?=\d)/.exec(itemCode)![0].length;
  const forms = Array.from({ length: zeros + 1 }, (_, fewer) => itemCode.slice(fewer));
  const answers = await Promise.all(forms.map(lookupBarcode));
  const itemOf = (products: MenuProduct[]) => scaleItemIndexOf(products, rules).get(barcodeDigits(itemCode));
  const item = itemOf(answers.filter(answer => answer !== undefined && answer !== 'failed'));
  if (item) return item;
  if (answers.includes('failed')) return 'failed';

  const labels = new URLSearchParams({ search: rules.prefix + itemCode, limit: '50' });
  const products = await askTwice<MenuProduct[]>(`/api/products?${labels}`);
  return products === 'failed' ? products : itemOf(products ?? []);
}

/** Scanners often stand where the network is weak. */
async function askTwice<T>(path: string): Promise<Found<T>> {
  for (let attempt = 1; attempt <= 2; attempt++) {
    const reply = await api.get<T>(path, { within: 10_000 });
    if (reply.ok) return reply.data;
    if (reply.status === 404) return undefined;
  }
  return 'failed';
}
