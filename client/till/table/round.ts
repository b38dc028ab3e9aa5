import type { CashierSession } from '../../../shared/cashiers';
import type { Bill } from '../../../shared/orders/bill';
import type { RoundReply } from '../../../shared/orders/billRequests';
import { isFired } from '../../../shared/orders/courses';
import type { SaleReply } from '../../../shared/orders/sale';
import type { TableRound } from '../../app/attempts/tableRound';
import { notifier } from '../../app/notifier';
import { orderTypeLabels } from '../../app/shop/orderTypeLabels';
import { shortageText } from '../../app/shop/shortage';
import { translate as t } from '../../i18n/language';
import { printInKitchen } from '../../printing/printSale';
import { type ActiveTable, withTableName } from '../cart/activeTable';
import type { CartView } from '../cart/view';
import { tellGiveBack } from '../checkout/exchangeNotices';

type Round = { sold: CartView; table: ActiveTable; cashier: CashierSession | null };

/** The cart's lines as they go to the table's bill. */
export const tableRoundOf = ({ sold, table, cashier }: Round): TableRound => ({
  id: sold.clientOrderId,
  orderId: table.orderId,
  dishes: {
    items: sold.items,
    total: sold.chargeTotal,
    discount_amount: sold.discountAmount,
    service_charge_amount: sold.serviceChargeAmount,
    ...(sold.couponCode && { coupon_code: sold.couponCode }),
    sales_channel_id: sold.selectedChannelId,
    tz_offset_minutes: -new Date().getTimezoneOffset(),
  },
  opening: {
    cashier_id: cashier?.id ?? '',
    cashier_name: cashier?.name ?? '',
    table_id: table.tableId,
    order_type: 'dine_in',
    guest_count: table.guestCount ?? 0,
  },
});

/** Says that the round is on the bill, and prints what is to be cooked now. A held course prints when it is fired. */
export async function afterRound(round: Round, reply: SaleReply | RoundReply): Promise<void> {
  const { notify } = notifier();
  const { sold, cashier } = round;
  // The guests may have moved to another table meanwhile.
  const table = withTableName(round.table, reply.table_name);
  const { tableName: name, zone } = table;
  const waiterName = sold.bill?.waiter_name;
  const isPickup = table.kind === 'pickup';
  const warnings = ('warnings' in reply && reply.warnings) || [];
  if (warnings.length > 0)
    notify(warnings.map(shortageText).join('\n'), 'warning', t('Sent — stock running low'));
  notify(isPickup ? t('Added to order {name}.', { name }) : t('Sent to table {name}.', { name }), 'success');
  tellGiveBack(sold);
  await printInKitchen({
    orderId: reply.orderId,
    orderSeq: reply.orderSeq,
    items: sold.items.filter(isFired).map(line => ({ ...line, round_id: sold.clientOrderId })),
    cashierName: cashier?.name,
    orderTypeLabel: t(orderTypeLabels[table.orderType ?? 'takeaway']),
    channelName: sold.selectedChannel?.name,
    tableLabel: kitchenLabelOf(table, sold.bill),
    zoneLabel: zone && t('Hall: {name}', { name: zone }),
    waiterLabel: waiterName && t('Waiter: {name}', { name: waiterName }),
  });
}

/** Whose dishes these are, for the cook. */
export const kitchenLabelOf = ({ kind, tableName }: ActiveTable, bill: Bill | null): string =>
  kind === 'pickup' ? bill?.customer_name || t('Pickup') : t('Table {name}', { name: tableName });
