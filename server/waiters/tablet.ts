import { ALL_WAITER_PERMISSIONS, NO_WAITER_PERMISSIONS, parseWaiterPermissions } from '../../shared/access';
import { numberOf } from '../../shared/money/fils';
import type { WaiterContextReply, WaiterLoginReply } from '../../shared/waiters';
import { employeeWithPin } from '../access/deviceLogins';
import { issueWaiterToken, type WaiterSession } from '../access/deviceSessions';
import { switchesOf } from '../access/waiterRights';
import { isManagerWaiterSession } from '../access/waiters';
import type { Driver } from '../db/contract';
import type { WaiterAccountRow } from '../db/rows';
import { httpError } from '../http/errors';
import { withBranchPolicy } from '../sales/tax';
import { getFeatures } from '../settings/features';
import { getSettings } from '../settings/record';

/** Once the shop has waiter accounts, only they and the managers' own PINs open a tablet. */
export async function signInWaiter(db: Driver, pinHash: string): Promise<WaiterLoginReply> {
  const accounts = await db.all<WaiterAccountRow>('SELECT * FROM waiter_accounts WHERE active = 1');
  const account = accounts.find(({ pin_hash }) => pin_hash === pinHash);
  if (account) {
    const { id, name } = account;
    const token = issueWaiterToken(id, name, { kind: 'account' });
    const permissions = parseWaiterPermissions(account.permissions);
    return { token, id, name, role: 'waiter', account: true, permissions };
  }

  const { id, name, role } = await employeeWithPin(db, pinHash);
  const employee = { kind: 'cashier', role } as const;
  const manages = isManagerWaiterSession(employee);
  if (accounts.length > 0 && !manages) {
    throw httpError(401, 'Use the waiter PIN set by the manager.', 'waiter_pin_required');
  }
  const permissions = manages ? ALL_WAITER_PERMISSIONS : NO_WAITER_PERMISSIONS;
  return { token: issueWaiterToken(id, name, employee), id, name, role: 'waiter', permissions };
}

const SETTINGS = [
  'business_name',
  'tax_enabled',
  'tax_rate',
  'tax_name',
  'sale_prices_include_tax',
  'ui_language',
  'modifiers_enabled',
  'table_timer_yellow_min',
  'table_timer_red_min',
] as const;

export async function waiterContext(db: Driver, session: WaiterSession | null): Promise<WaiterContextReply> {
  const settings = await withBranchPolicy(db, await getSettings(db, SETTINGS));
  return {
    waiter: session && {
      id: session.id,
      name: session.name,
      manager: isManagerWaiterSession(session),
      permissions: await switchesOf(db, session),
    },
    businessName: settings.business_name || '',
    taxEnabled: Boolean(settings.tax_enabled),
    taxRate: numberOf(settings.tax_rate),
    taxName: settings.tax_name || 'Tax',
    pricesIncludeTax: numberOf(settings.sale_prices_include_tax) !== 0,
    language: settings.ui_language || 'ar',
    tablesEnabled: (await getFeatures(db)).tables,
    modifiersEnabled: Boolean(settings.modifiers_enabled),
    timerYellow: numberOf(settings.table_timer_yellow_min) || 45,
    timerRed: numberOf(settings.table_timer_red_min) || 90,
    channels: await db.all(
      'SELECT id, name, is_default FROM sales_channels WHERE is_active = 1 ORDER BY sort_order, name',
    ),
  };
}
