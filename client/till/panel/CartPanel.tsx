import { CheckoutPanel } from '../checkout/CheckoutPanel';
import { ReturnCreditBanner } from '../checkout/ReturnCreditBanner';
import { CartHead } from './CartHead';
import { CartLines } from './CartLines';
import { OrderTypeBar } from './OrderTypeBar';

/** The order being rung up, and everything that can be done with it as a whole. */
export function CartPanel() {
  return (
    <aside className="tv-till-cart">
      <CartHead />
      <ReturnCreditBanner />
      <OrderTypeBar />
      <CartLines />
      <CheckoutPanel />
    </aside>
  );
}
