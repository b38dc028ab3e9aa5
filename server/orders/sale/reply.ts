import type { JoFotaraResult } from '../../../shared/einvoice';
import type { KitchenNews } from '../../../shared/kitchen';
import type { StockWarning } from '../../../shared/orders/bill';
import type { OrderType } from '../../../shared/orders/orderTypes';
import type { BookedSale } from './write';

export type SaleReply = KitchenNews & {
  success: true;
  orderId: string;
  orderSeq: number | null;
  total: number;
  order_type: OrderType;
  /** What the sale took below what was on hand. */
  warnings: StockWarning[];
  jofotara: JoFotaraResult | null;
  loyalty_points_earned?: number;
  loyalty_points_used?: number;
  loyalty_discount?: number;
  /** The bill that holds the table on which this one was to open. */
  table_conflict?: string;
};

export function replyOf({
  id,
  orderSeq,
  price,
  orderType,
  warnings,
  terms,
  points,
  table,
}: BookedSale): SaleReply {
  const moved = terms.customer && (points.used > 0 || points.earned > 0);
  return {
    success: true,
    orderId: id,
    orderSeq,
    order_type: orderType,
    total: price.total,
    warnings,
    jofotara: null,
    ...(moved && {
      loyalty_points_earned: points.earned,
      loyalty_points_used: points.used,
      loyalty_discount: points.discount,
    }),
    ...(table?.heldBy && { table_conflict: table.heldBy }),
  };
}
