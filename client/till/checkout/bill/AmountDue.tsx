import { Money } from '../../../ui/Figures';
import { useCart } from '../../cart/useCart';

/**
 * What the customer pays, at a table with the bill so far. With a tap on a product the figure is drawn anew, and not
 * what stands around it.
 */
export function AmountDue({ className }: { className?: string }) {
  return <Money value={useCart(cart => cart.chargeTotal + cart.sentTotal)} className={className} />;
}
