import { BillTotal } from './bill/BillTotal';
import { DiscountLimit } from './bill/DiscountLimit';
import { CheckoutDialogs } from './CheckoutDialogs';
import { CustomerRow } from './details/CustomerRow';
import { LastSaleStrip } from './LastSale';
import { PayButtons } from './PayButtons';
import { useCheckout } from './useCheckout';

/** What the cart comes to, and every way to finish it. */
export function CheckoutPanel() {
  const checkout = useCheckout();
  return (
    <section className="tv-checkout">
      <LastSaleStrip />
      <BillTotal />
      <DiscountLimit />
      <CustomerRow terms={checkout.terms} onAsk={checkout.askDetails} />
      <PayButtons checkout={checkout} />
      <CheckoutDialogs checkout={checkout} />
    </section>
  );
}
