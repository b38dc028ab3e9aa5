import {
  branchPricesChanged,
  channelPricesChanged,
  deleted,
  expenseBooked,
  expenseVoided,
  invoicesCosted,
  membersChanged,
  priceChanged,
} from './office';
import { payEntered, payrollClosed, payrollReopened, payVoided } from './payroll';
import {
  billDiscounted,
  cashMoved,
  drawerOpened,
  goodsReturned,
  lineVoided,
  orderEdited,
  ordersCancelled,
  paymentChanged,
  saleBooked,
  shiftClosed,
} from './sales';
import { adjusted, quantityEdited, stocktakeApplied, wasted } from './stock';
import { transferStep } from './transfers';
import type { Watch } from './watch';

/** The routes that are logged, whether a person calls them or a till's envelope is replayed through them. */
export const AUDITED: Record<`${'post' | 'put' | 'patch' | 'delete'} /${string}`, Watch> = {
  'post /orders': saleBooked,
  'put /orders/:id': orderEdited,
  'delete /orders/:id': ordersCancelled,
  'patch /orders/:id/status': ordersCancelled,
  'post /orders/bulk-void': ordersCancelled,
  'post /orders/:id/items/remove': lineVoided,
  'post /orders/:id/return': goodsReturned,
  'post /orders/:id/discount': billDiscounted,
  'post /orders/:id/items/discount': billDiscounted,
  'post /orders/:id/settle': billDiscounted,
  'post /orders/:id/payment-method': paymentChanged,

  'post /cash-movements': cashMoved,
  'post /drawer/opened': drawerOpened,
  'post /shifts/close': shiftClosed,
  'post /shifts/:id/close': shiftClosed,
  'post /operating-expenses': expenseBooked,
  'delete /operating-expenses/:id': expenseVoided,
  'delete /purchases/:id': expenseVoided,
  'post /web/maintenance/cogs-backfill': invoicesCosted,

  'put /products/:id': priceChanged,
  'put /sales-channels/:id/prices': channelPricesChanged,
  'put /web/branch-catalog': branchPricesChanged,
  'delete /products/:id': deleted('product_delete', 'products'),
  'post /products/bulk-delete': deleted('product_delete', 'products'),
  'delete /categories/:id': deleted('record_delete', 'categories'),
  'delete /modifiers/:id': deleted('record_delete', 'modifier_groups'),
  'delete /promotions/:id': deleted('record_delete', 'promotions'),
  'delete /inventory/:id': deleted('record_delete', 'inventory'),
  'delete /customers/:id': deleted('record_delete', 'customers'),
  'delete /suppliers/:id': deleted('record_delete', 'suppliers'),
  'delete /cashiers/:id': deleted('record_delete', 'cashiers'),

  'put /inventory/:id': quantityEdited,
  'post /inventory/:id/waste': wasted('inventory'),
  'post /products/:id/waste': wasted('products'),
  'post /stocktake/:id/apply': stocktakeApplied,
  'post /web/adjustments': adjusted('stock_adjustment'),
  'post /web/adjustments/:id/cancel': adjusted('stock_adjustment_cancel'),
  'post /web/transfers/:id/ship': transferStep('transfer_ship', 'qty_sent'),
  'post /web/transfers/:id/receive': transferStep('transfer_receive', 'qty_received'),
  'post /web/transfers/:id/close': transferStep('transfer_close', 'outstanding'),
  'post /web/transfers/:id/cancel': transferStep('transfer_cancel'),
  'post /web/transfers/:id/reject': transferStep('transfer_cancel'),

  'post /web/payroll/entries': payEntered,
  'delete /web/payroll/entries/:id': payVoided,
  'post /web/payroll/close': payrollClosed,
  'delete /web/payroll/runs/:id': payrollReopened,
  'post /web/members': membersChanged,
  'patch /web/members/:id': membersChanged,
  'delete /web/members/:id': membersChanged,
};
