import { hasPermission, type Permissions } from '../../../../shared/access';
import { linesSum } from '../../../../shared/money/charges';
import type { CartView } from '../../cart/view';

/** A hundredth of a percent is no discount more. */
const TOLERANCE = 0.01;

/** The employee's own ceiling in percent, which stands in the place of the shop's. */
function discountLimitOf(permissions: Permissions | null | undefined): number | undefined {
  const limit = permissions?.['pos.discount_limit'];
  if (typeof limit !== 'number' || !Number.isFinite(limit)) return undefined;
  return Math.min(Math.max(0, limit), 100);
}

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
  const percent = gross > 0 ? ((discounts + discountAmount) / gross) * 100 : 0;
  const ceiling = discountLimitOf(permissions) ?? shopCeiling;
  const within = (limit: number) => percent <= limit + TOLERANCE;
  if (hasPermission(permissions, 'pos.discount_over') || ceiling >= 100 || within(ceiling)) {
    return { percent, ceiling, verdict: 'fine' };
  }
  const approved = discountApproval !== null && within(discountApproval.percent);
  return { percent, ceiling, verdict: approved ? 'approved' : 'blocked' };
}
