import { branchScope, hasBranchPrice, type ScopedProduct } from '../../../../server/catalog/branches';
import { CUSTOMER_BALANCE_SQL } from '../../../../server/customers/accounts';
import type { Transaction } from '../../../../server/db/contract';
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
import { settingsAt } from '../locations/settings';

/**
 * Stands for the staff of a shop that has deleted them all. A till takes an empty list for one that was not sent, and the
 * last cashier could go on signing in.
 */
const NOBODY = { id: 'nobody', name: 'Nobody', pin_hash: '', active: 0 };

/** The catalog as one branch sells it. Equal catalogs give equal texts. */
export async function readSnapshot(tx: Transaction, branchId: string): Promise<CloudCatalogSnapshot> {
  await tx.exec('SET TRANSACTION ISOLATION LEVEL REPEATABLE READ');
  const lists: Partial<Record<ListKey, Record<string, unknown>[]>> = {};
  for (const key of LIST_KEYS.filter(key => key !== 'products')) {
    const order = 'id' in SNAPSHOT_FIELDS[key] ? 'id' : '1, 2';
    lists[key] = await tx.all(`SELECT ${columnsOf(key)} FROM ${tableOf(key)} ORDER BY ${order}`);
  }
  const { join, select, where } = await branchScope(tx);
  const products = await tx.all<ScopedProduct>(
    `SELECT ${columnsOf('products')}${select} FROM products${join} WHERE ${where} ORDER BY products.id`,
  );
  const sharedPrice = new Set(products.filter(product => !hasBranchPrice(product)).map(({ id }) => id));
  return {
    ...lists,
    cashiers: lists.cashiers!.length > 0 ? lists.cashiers : [NOBODY],
    products: products.map(({ branch_price, ...product }) => ({
      ...product,
      price: branch_price ?? product.price,
    })),
    channel_prices: lists.channel_prices!.filter(({ product_id }) => sharedPrice.has(String(product_id))),
    settings: await settingsAt(branchId, await getSettings(tx, pulledSettings as SettingName[])),
    license: await tx.get('SELECT admin_pin_hash FROM license_meta WHERE id = 1'),
    customer_balances: await tx.all(
      `SELECT c.id AS customer_id, ${CUSTOMER_BALANCE_SQL} AS balance FROM customers c ORDER BY c.id`,
    ),
  };
}

const columnsOf = (key: ListKey) =>
  Object.keys({ ...SNAPSHOT_FIELDS[key], ...INSERT_ONLY_FIELDS[key] })
    .map(column => `${tableOf(key)}.${column}`)
    .join(', ');
