import type { Request } from 'express';
import { DRAWER_FIGURES } from '../../shared/shiftReports';
import { employeeOf } from '../access/sessions';
import type { ShiftPolicy } from './policy';

const SHIFT_ROW_DRAWER_KEYS = ['opening_float', 'expected_opening', 'expected_cash', 'variance'];
/** The figures of a report, and the columns of the shifts and days in it. */
const DRAWER_KEYS = new Set([...DRAWER_FIGURES, ...SHIFT_ROW_DRAWER_KEYS, 'carry_over_float']);

/**
 * What every reply to the till passes through: it says whether the drawer is hidden from the one who asks,
 * so that a screen never takes a missing figure for a hidden one.
 */
export async function ceremonyJson<Report extends object>(
  req: Request,
  reply: Report,
  policy: Pick<ShiftPolicy, 'blind'>,
): Promise<Report & { blindClose: boolean }> {
  const blindClose = await blindFor(req, policy);
  return { ...(blindClose ? blindView(reply) : reply), blindClose };
}

export async function blindFor(req: Request, { blind }: Pick<ShiftPolicy, 'blind'>): Promise<boolean> {
  return blind && !(await hasFinancialIdentity(req));
}

/**
 * Whether the owner or the accountant asks. A manager PIN does not count: it approves one action on the
 * cashier's own request, and would show the figures to the cashier who typed it.
 */
async function hasFinancialIdentity(req: Request): Promise<boolean> {
  const { ownerSession } = req;
  const capabilities = (!ownerSession?.till && ownerSession?.permissions) || [];
  if (capabilities.includes('admin') || capabilities.includes('finance_admin')) return true;
  return (await employeeOf(req))?.permissions['reports.financial'] === true;
}

/** A shift's or a day's report without its drawer, and without that of the shifts and days inside it. */
const blindView = <Report extends object>(report: Report): Report =>
  JSON.parse(JSON.stringify(report, (field, value) => (DRAWER_KEYS.has(field) ? undefined : value)));
