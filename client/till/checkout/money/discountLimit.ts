import { hasPermission, type Permissions } from '../../../../shared/access';
import { linesSum } from '../../../../shared/money/charges';
import { discountCeilingOf, discountPercent, exceedsCeiling } from '../../../../shared/money/discountCeiling';
import type { CartView } from '../../cart/view';

export type DiscountStanding = {
  /** What was taken off by hand, on lines and on the bill, in percent of the lines. Offers don't count. */
  percent: number;
  ceiling: number;
  /** fine: within the limit. approved: a manager allowed it. blocked: nothing can be booked like this. */
  verdict: 'fine' | 'approved' | 'blocked';
};

export function discountStanding(
  { items, discountAmount, discountApproval }: CartView,
  permissions: Permissions | null | undefined,
  shopCeiling: number,
): DiscountStanding {
  const { gross, discounts } = linesSum(items);
  const percent = discountPercent({ discountTotal: discounts + discountAmount, subtotal: gross });
  const ceiling = discountCeilingOf(permissions, shopCeiling);
  const within = (limit: number) => !exceedsCeiling(percent, limit);
  if (hasPermission(permissions, 'pos.discount_over') || ceiling >= 100 || within(ceiling)) {
    return { percent, ceiling, verdict: 'fine' };
  }
  const approved = discountApproval !== null && within(discountApproval.percent);
  return { percent, ceiling, verdict: approved ? 'approved' : 'blocked' };
}
