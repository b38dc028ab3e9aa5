import { useCashier } from '../../../app/session/CashierProvider';
import { useCart } from '../../cart/useCart';
import { useTillSettings } from '../../settings';
import { type DiscountStanding, discountStanding } from '../money/discountLimit';

export function useDiscountStanding(): DiscountStanding {
  const { cashier } = useCashier();
  const shopCeiling = useTillSettings()?.max_discount_percent ?? 100;
  return discountStanding(useCart(), cashier?.permissions, shopCeiling);
}
