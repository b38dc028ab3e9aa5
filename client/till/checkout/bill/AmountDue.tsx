import { Money } from '../../../ui/Figures';
import { useCart } from '../../cart/useCart';

/** What the customer pays. With a tap on a product the figure is drawn anew, and not what stands around it. */
export function AmountDue({ className }: { className?: string }) {
  return <Money value={useCart(cart => cart.chargeTotal)} className={className} />;
}
