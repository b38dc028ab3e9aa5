import type { PayrollRefusal } from '../../../shared/web/payroll';
import type { Reply, RequestOptions } from '../../app/api';
import { phrase, translate } from '../../i18n/language';
import { useKeyedSend } from '../../office/useKeyedSend';
import { askWeb } from '../../office/web/webApi';

export const PAYROLL_ERROR_TEXTS: Record<PayrollRefusal, string> = {
  month_closed: phrase('This month is closed — void the payroll close first.'),
  already_closed: phrase('This month is already closed.'),
  location_not_pinned: phrase(
    'Choose a branch first — drawer money and expenses belong somewhere in particular.',
  ),
  wrong_branch: phrase('Switch to the branch this payroll was closed from, then void it.'),
  negative_net: phrase('Withdrawals exceed this month’s salaries — fix the entries first.'),
  no_payroll: phrase('Nothing to close — no salaries or overtime this month.'),
  exceeds_remaining: phrase('The payment is more than what is still owed for this month.'),
  unknown_branch: phrase('That branch is not one of this shop’s active branches.'),
};

/** `path` lies under `/api/web/payroll/`. A refusal's `error` is its code's text, else the cloud's own words. */
export async function payrollRequest<T>(
  method: 'get' | 'post' | 'put' | 'delete',
  path: string,
  options: RequestOptions & { body?: unknown } = {},
): Promise<Reply<T>> {
  // With no words of ours for a failure, an empty `error` tells that the cloud had none either.
  const reply = await askWeb<T>(method, `payroll/${path}`, { ...options, failure: '' });
  if (reply.ok) return reply;
  const known = PAYROLL_ERROR_TEXTS[reply.code as PayrollRefusal];
  return { ...reply, error: known ? translate(known) : reply.error || reply.code || `HTTP ${reply.status}` };
}

/** Pressing again after a lost reply books nothing twice. */
export function useKeyedPost(path: string) {
  const keyed = useKeyedSend();
  return (body: object) => keyed(body, callerId => payrollRequest('post', path, { body, callerId }));
}
