import type { PayrollEmployee, PayrollSummary, PayrollTotals } from '../../../shared/web/payroll';

export const remainingOf = ({ remaining, net }: PayrollEmployee): number => remaining ?? net;

export const stillOwed = (employee: PayrollEmployee): number => Math.max(0, remainingOf(employee));

export function totalsOf({ totals }: PayrollSummary): PayrollTotals {
  const { base = 0, withdrawals = 0, overtime = 0, net = 0, payments = 0, remaining } = totals ?? {};
  return { base, withdrawals, overtime, net, payments, remaining: remaining ?? net };
}
