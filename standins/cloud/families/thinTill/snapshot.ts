import { branchScope, hasBranchPrice, type ScopedProduct } from '../../../../server/catalog/branches';
import { CUSTOMER_BALANCE_SQL } from '../../../../server/customers/accounts';
import { withBranchPolicy } from '../../../../server/sales/tax';
import { pulledSettings, type SettingName } from '../../../../server/settings/columns';
import { getSettings } from '../../../../server/settings/record';
import {
  type CloudCatalogSnapshot,
  INSERT_ONLY_FIELDS,
  LIST_KEYS,
  type ListKey,
  SNAPSHOT_FIELDS,
  tableOf,
} from '../../../../shared/snapshot/fields';
import { db } from '../../database/handle';

/** The catalog as one branch sells it. Call it in a transaction; equal catalogs give equal texts. */
export async function readSnapshot(branchId: string): Promise<CloudCatalogSnapshot> {
  await db.exec('SET TRANSACTION ISOLATION LEVEL REPEATABLE READ');
  const lists: Partial<Record<ListKey, Record<string, unknown>[]>> = {};
  for (const key of LIST_KEYS.filter(key => key !== 'products')) {
    const order = 'id' in SNAPSHOT_FIELDS[key] ? 'id' : '1, 2';
    lists[key] = await db.all(`SELECT ${columnsOf(key)} FROM ${tableOf(key)} ORDER BY ${order}`);
  }
  const { join, select, where } = await branchScope(db);
  const products = await db.all<ScopedProduct>(
    `SELECT ${columnsOf('products')}${select} FROM products${join} WHERE ${where} ORDER BY products.id`,
  );
  const sharedPrice = new Set(products.filter(product => !hasBranchPrice(product)).map(({ id }) => id));
  return {
    ...lists,
    products: products.map(({ branch_price, ...product }) => ({
      ...product,
      price: branch_price ?? product.price,
    })),
    channel_prices: lists.channel_prices!.filter(({ product_id }) => sharedPrice.has(String(product_id))),
    settings: await settingsAt(branchId),
    license: await db.get('SELECT admin_pin_hash FROM license_meta WHERE id = 1'),
    customer_balances: await db.all(
      `SELECT c.id AS customer_id, ${CUSTOMER_BALANCE_SQL} AS balance FROM customers c ORDER BY c.id`,
    ),
  };
}

const columnsOf = (key: ListKey) =>
  Object.keys({ ...SNAPSHOT_FIELDS[key], ...INSERT_ONLY_FIELDS[key] })
    .map(column => `${tableOf(key)}.${column}`)
    .join(', ');

type Branch = { id: string; name: string; address: string; phone: string; receipt_footer_text: string };

/** A branch's own tax, address and footer stand before the business's. */
async function settingsAt(branchId: string) {
  const settings = await withBranchPolicy(db, await getSettings(db, pulledSettings as SettingName[]));
  const stores = await db.all<Branch>(
    "SELECT id, name, address, phone, receipt_footer_text FROM branches WHERE kind = 'store'",
  );
  const branch = stores.find(({ id }) => id === branchId);
  return {
    ...settings,
    branch_label: stores.length > 1 ? branch?.name : '',
    business_address: branch?.address || settings.business_address,
    business_phone: branch?.phone || settings.business_phone,
    receipt_footer_text: branch?.receipt_footer_text || settings.receipt_footer_text,
  };
}
