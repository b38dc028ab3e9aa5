import type { Writes } from '../office/useStop';
import { isAt } from './entries';

/** What the forms of a page save. A form or a button that saves elsewhere names its own route (`writes`). */
const PAGE_WRITES: Record<string, Writes> = {
  '/admin/products': 'POST /products',
  '/admin/import': 'POST /import/products',
  '/admin/categories': 'POST /categories',
  '/admin/modifiers': 'POST /modifiers',
  '/admin/promotions': 'POST /promotions',
  '/admin/sales-channels': 'POST /sales-channels',
  '/admin/branch-prices': 'PUT /web/branch-catalog',
  '/admin/subscriptions/assign': 'POST /subscriptions/assign',
  '/admin/subscriptions': 'POST /subscriptions/plans',
  '/admin/low-stock': 'POST /products/:id/restock',
  '/admin/expiry': 'POST /batches/:id/writeoff',
  '/admin/stocktake': 'POST /stocktake',
  '/admin/inventory': 'DELETE /inventory/:id',
  '/admin/items': 'POST /web/items-staging',
  '/admin/manufacturing': 'POST /preps',
  '/admin/stock-adjustments': 'POST /web/adjustments',
  '/admin/stock-transfers': 'POST /web/transfers',
  '/admin/warehouse/areas': 'POST /web/storage-areas',
  '/admin/purchases': 'POST /purchase-orders',
  '/admin/suppliers': 'POST /suppliers',
  '/admin/customers': 'POST /customers',
  '/admin/tables': 'POST /tables',
  '/admin/waiter-access': 'POST /waiter/accounts',
  '/admin/kds-access': 'POST /kds/screens',
  '/admin/digital-menu': 'PUT /web/menu/config',
  '/admin/costs': 'POST /operating-expenses',
  '/admin/cashiers': 'POST /cashiers',
  '/admin/device-profiles': 'POST /device-profiles',
  '/admin/branches': 'POST /web/branches',
  '/admin/team': 'POST /web/members',
  '/admin/settings': 'PUT /business-settings',
  '/admin/alerts': 'PUT /web/alerts/settings',
  '/admin/reports/staff/payroll': 'POST /web/payroll/employees',
  '/admin/reports/inventory/adjustments': 'POST /web/adjustments',
  '/admin/reports/inventory/costs': 'POST /operating-expenses',
};

export const writesOf = (address: string): Writes | undefined =>
  PAGE_WRITES[Object.keys(PAGE_WRITES).find(page => isAt(address, page)) ?? ''];
