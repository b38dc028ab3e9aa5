import { r3 } from '../../../shared/money/fils';
import { storedOffers } from '../../../shared/money/promotions';
import { offersByRound } from '../../../shared/money/roundOffers';
import type { ShiftRow } from '../../db/rows';
import type { NewOrder } from '../insert';
import { orderNameOf, type SalePoints } from './customer';
import type { DecidedSale } from './decide';

/** What only the transaction knows. */
type Written = {
  shift: ShiftRow;
  orderSeq: number;
  cogs: number;
  points: SalePoints;
  owedOn: string | null;
};

/** The sale as it stands in the books. */
export function orderRow(sale: DecidedSale, { shift, orderSeq, cogs, points, owedOn }: Written): NewOrder {
  const { body, price, table, waiter, terms } = sale;
  const { buyer, cashier } = body;
  const { applied, discount } = price.promotions;
  return {
    id: sale.id,
    order_seq: orderSeq,
    total: price.total,
    date: sale.date,
    items: JSON.stringify(body.lines),
    payment_method: sale.payment.label,
    cashier_id: cashier.id,
    cashier_name: cashier.name,
    sales_channel_id: sale.channelId,
    settlement_account_id: owedOn,
    status: sale.status,
    payment_status: sale.paymentStatus,
    shift_id: shift.id,
    business_day_id: shift.business_day_id,
    customer_id: terms.customer?.id ?? null,
    customer_name: orderNameOf(terms, buyer),
    customer_phone: buyer.phone,
    delivery_address: buyer.address,
    due_at: buyer.dueAt,
    table_id: table?.id ?? null,
    table_name: table?.name ?? '',
    order_type: sale.orderType,
    guest_count: table ? body.guestCount : 0,
    waiter_id: table ? waiter.id : '',
    waiter_name: table ? waiter.name : '',
    promotion_discount: discount,
    applied_promotions: storedOffers(offersByRound(body.lines, applied)),
    discount_total: price.discountTotal,
    service_charge_total: r3(price.serviceCharge),
    tax_rate: price.taxRate,
    cogs_total: cogs,
    loyalty_discount: points.discount,
    loyalty_points_used: points.used,
    loyalty_points_earned: points.earned,
    jofotara_status: sale.filesInvoice ? 'pending' : 'disabled',
    jofotara_invoice_type: sale.invoiceType,
  };
}
