import { isKdsRouteAllowed, isWaiterRouteAllowed } from '../../../server/access/deviceRoutes';
import { httpError } from '../../../server/http/errors';
import type { Role } from './caller';
import { type RouteList, routeList } from './routeList';

/** Routes by role, in the lines of `routeList`. */
export type Access = Partial<Record<Role, string>>;

/** What belongs to a machine in a shop. Many of these routes check nobody, because they trust loopback. */
const NOBODY = `
  -*    /backup* /tablet*
  -POST /self-orders /service-calls
  -PUT  /sync-settings* /web-push-settings*
  -POST /sync-settings* /web-push-settings*`;

const EVERY_PAGE = `
  GET  /web/session /stream /business-settings /notifications /sync-status /device-profiles/active
  GET  /license/pin-status /cashiers/session
  POST /notifications/:id/read`;

const EVERY_MEMBER = `${EVERY_PAGE}
  GET  /web/locations /web/branches
  POST /web/switch-store /web/switch-branch /web/switch-location
  *    /web/push*
  -*   /sync*`;

const CATALOG = 'GET /products* /categories /modifiers* /modifier-options* /sales-channels /payment-methods';

const TILL = `${EVERY_PAGE}
  ${CATALOG}
  *    /orders* /held-sales* /shifts* /days* /cash-movements /drawer* /tables* /reservations*
  *    /kitchen-print-jobs* /self-orders* /service-calls*
  GET  /customers* /promotions/active /settlement-accounts* /device-profiles /menu/config /subscriptions/lookup
  GET  /waiter/roster /waiter/kitchen-ready
  POST /customers /customers/:id/payments /settlement-accounts/:id/payments /products/:id/out-of-stock
  POST /cashiers/login /license/verify-pin /subscriptions/checkout /waiter/handover
  POST /jofotara/resend/:id /jofotara/resend-return/:id
  PUT  /business-settings/receipt-printer /business-settings/ui-language
  PUT  /business-settings/pos-quick-categories /business-settings/pos-menu-order`;

/** What the owner's phone app reads. */
const PHONE = `
  GET  /web/live /web/reports* /reports* /dashboard /inventory* /cost-analysis`;

const MONEY = `
  ${CATALOG}
  GET  /web/live /web/reports* /reports* /dashboard /cost-analysis
  -GET /reports/yield /products/low-stock /products/expiring
  GET  /orders* /shifts* /days* /customers* /loyalty* /promotions* /settlement-accounts*
  GET  /suppliers* /purchase-orders* /purchase-returns* /inventory /inventory/packs /inventory/valuation
  *    /operating-expenses* /recurring-expenses* /expense-categories* /purchases*
  POST /customers/:id/payments /suppliers/:id/payments /settlement-accounts/:id/payments
  *    /web/payroll* /web/export* /web/maintenance*`;

const STOCK = `
  ${CATALOG}
  *    /inventory* /stocktake* /stock-adjustments* /batches* /preps* /production-runs*
  *    /suppliers* /purchase-orders* /purchase-returns* /purchases*
  POST /products/:id/restock /products/:id/waste
  GET  /reports/yield /reports/waste
  -*   /products/profitability /suppliers/:id/payments
  *    /web/stock* /web/adjustments* /web/transfers* /web/storage-areas* /web/items-staging*`;

/** Whole families are named, so a new route of the shop needs no line here; one of a new family is the owner's. */
const ROUTES: Record<Role, string> = {
  owner: `${EVERY_MEMBER}\n* /*`,
  manager: `${EVERY_MEMBER}\n* /*\n-* /web/members*`,
  accountant: EVERY_MEMBER + MONEY,
  inventory: EVERY_MEMBER + STOCK,
  // Asking for the kitchen's tickets claims them.
  viewer: `${EVERY_MEMBER}\nGET /*\n-* /web/members* /kitchen-print-jobs/pending\n-POST /notifications*`,
  cashier: `${EVERY_MEMBER}\n${TILL}${PHONE}`,
  till: TILL,
  sync: '* /sync*',
  waiter: 'GET /stream',
  kitchen: 'GET /stream',
};

const SHOP_LISTS: Partial<Record<Role, RouteList>> = {
  waiter: isWaiterRouteAllowed,
  kitchen: isKdsRouteAllowed,
};

/** What a role is said to be; the shop's routes read these words. */
export const CAPABILITIES: Partial<Record<Role, string[]>> = {
  owner: ['admin'],
  manager: ['admin'],
  accountant: ['finance_admin'],
  inventory: ['stock_admin'],
};

const isPhoneRead = routeList(PHONE);

export const outsideRole = () =>
  httpError(403, 'outside_role_visibility', undefined, {
    message: 'هذا الإجراء غير متاح لهذا الحساب.',
  });

/** Refuses a route that the role was not given; else gives the capabilities with which the shop's code sees it. */
export function admission(more: Access[]): (role: Role, method: string, path: string) => string[] {
  const lists = new Map(
    Object.entries(ROUTES).map(([role, routes]) => [
      role,
      routeList([routes, NOBODY, ...more.map(access => access[role as Role] ?? '')].join('\n')),
    ]),
  );
  return (role, method, path) => {
    if (!lists.get(role)!(method, path) && !SHOP_LISTS[role]?.(method, path)) {
      if (role === 'viewer')
        throw httpError(403, 'read_only_account', undefined, {
          message: 'هذا الحساب للعرض فقط ولا يستطيع ذلك.',
        });
      throw outsideRole();
    }
    // The shop asks for a permission to read, too. The list has kept these two from all that is no reading.
    if (role === 'viewer' && method === 'GET') return ['admin'];
    if (role === 'cashier' && isPhoneRead(method, path)) return ['finance_admin'];
    return CAPABILITIES[role] ?? [];
  };
}
