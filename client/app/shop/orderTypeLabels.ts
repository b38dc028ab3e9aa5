import type { OrderType } from '../../../shared/orders/orderTypes';
import { phrase } from '../../i18n/language';

/** For `t(…)`. */
export const orderTypeLabels: Record<OrderType, string> = {
  dine_in: phrase('Dine-in'),
  takeaway: phrase('Takeaway'),
  delivery: phrase('Delivery'),
};
