import type { NewSaleReply } from '../../../shared/orders/sale';
import type { BookedSale } from './write';

export function replyOf({
  id,
  orderSeq,
  price,
  orderType,
  warnings,
  terms,
  points,
  table,
}: BookedSale): NewSaleReply {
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
    ...(table && { table_name: table.name }),
    ...(table?.heldBy && { table_conflict: table.heldBy }),
  };
}
