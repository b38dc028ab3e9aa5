import { useCashier } from '../../../app/session/CashierProvider';
import { useShopSettings } from '../../../app/shop/shopSettings';
import { useCart } from '../../cart/useCart';
import { type DiscountStanding, discountStanding } from '../money/discountLimit';

/** `select` answers a plain value, as with `useCart`. */
export function useDiscountStanding<Part>(select: (standing: DiscountStanding) => Part): Part {
  const { cashier } = useCashier();
  const shopCeiling = useShopSettings()?.max_discount_percent ?? 100;
  return useCart(cart => select(discountStanding(cart, cashier?.permissions, shopCeiling)));
}
