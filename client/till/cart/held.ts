import type { Discount } from '../../../shared/money/lines';
import type { CartLine } from './line';
import type { Sale } from './sale';
import type { CartView } from './view';

/**
 * What waits with a held sale beside its lines and its money. The manager's PIN is not kept: a discount over the
 * limit is approved again.
 */
type Kept = Pick<
  Sale,
  | 'clientOrderId'
  | 'couponCode'
  | 'loyaltyCustomer'
  | 'loyaltyPointsUsed'
  | 'pickedOrderType'
  | 'details'
  | 'invoiceName'
  | 'ownChannelId'
  | 'activeTable'
>;

type HeldDiscount = Partial<Discount> & { service_charge?: Partial<Discount>; sale?: Partial<Kept> };

/** A frozen sale as the server holds it. */
export function heldCart(sale: CartView): { cart: CartLine[]; discount: HeldDiscount } {
  const { clientOrderId, couponCode, loyaltyCustomer, loyaltyPointsUsed } = sale;
  const { pickedOrderType, details, invoiceName, selectedChannelId } = sale;
  const kept: Kept = {
    clientOrderId,
    couponCode,
    loyaltyCustomer,
    loyaltyPointsUsed,
    pickedOrderType,
    details,
    invoiceName,
    ownChannelId: selectedChannelId,
    // A held round goes back to its table, whose lines are read again then.
    activeTable: sale.activeTable,
  };
  return {
    cart: sale.items,
    discount: { ...sale.discount, service_charge: sale.serviceCharge, sale: kept },
  };
}

/** A held sale as `restoreCart` takes it. What was not kept starts as in any new sale. */
export function saleOfHeld(held: { cart: CartLine[]; discount: HeldDiscount | null }): Partial<Sale> {
  const { service_charge, sale, ...discount } = held.discount ?? {};
  return {
    ...sale,
    items: held.cart,
    ...(isDiscount(discount) && { discount }),
    ...(isDiscount(service_charge) && { serviceCharge: service_charge }),
  };
}

const isDiscount = (discount: Partial<Discount> | undefined): discount is Discount =>
  discount?.type !== undefined && discount.value !== undefined;
