import type Database from 'better-sqlite3';
import { hashCode } from '../../server/access/secrets';
import { TAX_RATE } from './basket';
import type { Menu } from './menu';
import type { WriteRow } from './write';

export const CUSTOMERS = 3_000;
export const customerId = (at: number) => `16800000000${String(at).padStart(8, '0')}`;

export const STAFF = [
  { id: '1680000000001000001', name: 'ليلى', role: 'manager', pin: '4826' },
  { id: '1680000000002000002', name: 'سامر', role: 'cashier', pin: '5937' },
  { id: '1680000000003000003', name: 'رنا', role: 'cashier', pin: '6148' },
  { id: '1680000000004000004', name: 'خالد', role: 'cashier', pin: '7259' },
];

export function writeMenu(connection: Database.Database, write: WriteRow, menu: Menu): void {
  connection
    .prepare(
      `UPDATE business_settings
          SET business_name = 'سوق ومطبخ الحي', business_type = 'restaurant', tax_enabled = 1, tax_rate = ?,
              loyalty_enabled = 1, modifiers_enabled = 1
        WHERE id = 1`,
    )
    .run(TAX_RATE);
  // The shop's first backup would copy the whole file while something else is measured.
  connection.exec('UPDATE backup_config SET auto_enabled = 0');
  menu.categories.forEach((name, at) => {
    connection
      .prepare('INSERT OR IGNORE INTO categories (id, name) VALUES (?, ?)')
      .run(`category${at}`, name);
  });
  for (const { id, name, unit, cost } of menu.stock) {
    const [quantity, min_level, par_level] = [500, 100, 500];
    write('inventory', { id, name, unit, avg_cost: cost, quantity, min_level, par_level, lastUpdated: '' });
  }

  const groups = new Map(menu.options.map(({ groupId, groupName }) => [groupId, groupName]));
  for (const [id, name] of groups) write('modifier_groups', { id, name });
  for (const { id, groupId, name, price, uses } of menu.options) {
    write('modifier_options', { id, group_id: groupId, name, price });
    uses.forEach(({ stockId, quantity }, at) => {
      write('modifier_option_recipes', { id: `${id}r${at}`, option_id: id, inventory_id: stockId, quantity });
    });
  }

  for (const { id, name, price, category, barcode, uses, options } of menu.products) {
    write('products', { id, name, price, category, barcode });
    write('channel_prices', { product_id: id, sales_channel_id: 'sc_restaurant', price });
    uses.forEach(({ stockId, quantity }, at) => {
      write('product_recipes', { id: `${id}r${at}`, product_id: id, inventory_id: stockId, quantity });
    });
    if (options[0]) write('product_modifier_groups', { product_id: id, group_id: options[0].groupId });
  }
}

export function writePeople(write: WriteRow, until: Date): void {
  const created_at = new Date(until.getTime() - 3 * 365 * 86_400_000).toISOString();
  for (const { id, name, role, pin } of STAFF) {
    write('cashiers', { id, name, role, pin_hash: hashCode(pin), created_at });
  }
  for (let at = 0; at < CUSTOMERS; at++) {
    const phone = `079${String(1_000_000 + at * 7919).slice(0, 7)}`;
    write('customers', { id: customerId(at), name: `زبون ${at}`, phone, created_at });
  }
  for (let at = 0; at < 20; at++)
    write('dining_tables', { id: `table${at}`, name: String(at + 1), capacity: 4 });
}
