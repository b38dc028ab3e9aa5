import { useCart } from '../cart/useCart';
import { DiscountLimit, PaymentDoubt, TableCheckout } from '../dialogs';
import { BillTotal } from './bill/BillTotal';
import { CheckoutDialogs } from './CheckoutDialogs';
import { LastSale } from './LastSale';
import { OrderDetailsRow } from './OrderDetailsRow';
import { PayButtons } from './PayButtons';
import { useLastSale } from './registeredSale';
import { useCheckout } from './useCheckout';

/** What the cart comes to, and every way to finish it. */
export function CheckoutPanel() {
  const checkout = useCheckout();
  const isEmpty = useCart(cart => cart.items.length === 0);
  const saleId = useCart(cart => cart.clientOrderId);
  const isDone = useLastSale() !== null && isEmpty;
  const table = useCart(cart => cart.activeTable);
  if (table) {
    return (
      <section className="tv-checkout tv-checkout-table">
        <LastSale />
        <TableCheckout key={saleId} table={table} checkout={checkout}>
          <BillTotal />
          <DiscountLimit />
        </TableCheckout>
      </section>
    );
  }
  return (
    <section className="tv-checkout">
      <LastSale />
      {!isDone && <BillTotal key={saleId} /* nothing typed for one customer stays for the next */ />}
      <PaymentDoubt />
      <DiscountLimit />
      <OrderDetailsRow terms={checkout.terms} onAsk={checkout.askDetails} />
      <div className="tv-checkout-pay">
        <PayButtons checkout={checkout} />
      </div>
      {checkout.dialog && <CheckoutDialogs checkout={checkout} />}
    </section>
  );
}
