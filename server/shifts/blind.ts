import type { Request } from 'express';
import { DRAWER_FIGURES } from '../../shared/shiftReports';
import { employeeOf } from '../access/sessions';
import type { ShiftPolicy } from './policy';

const DRAWER_KEYS = new Set<string>(DRAWER_FIGURES);
const SHIFT_ROW_DRAWER_KEYS = new Set(['opening_float', 'expected_opening', 'expected_cash', 'variance']);
const DAY_ROW_DRAWER_KEYS = new Set(['carry_over_float']);

type Fields = Record<string, unknown>;

/**
 * What every reply to the till passes through: it says whether the drawer is hidden from the one who asks,
 * so that a screen never takes a missing figure for a hidden one.
 */
export async function ceremonyJson(req: Request, reply: Fields, policy: ShiftPolicy): Promise<Fields> {
  const blindClose = await blindFor(req, policy);
  return { ...(blindClose ? blindView(reply) : reply), blindClose };
}

export async function blindFor(req: Request, { blind }: ShiftPolicy): Promise<boolean> {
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

/** A shift's or a day's report without its drawer. */
function blindView(report: Fields): Fields {
  const { shift, shifts, day, dayReport, ...figures } = report;
  return {
    ...without(figures, DRAWER_KEYS),
    ...('shift' in report && { shift: shift && without(shift, SHIFT_ROW_DRAWER_KEYS) }),
    ...('shifts' in report && {
      shifts: (shifts as Fields[]).map(row => without(row, SHIFT_ROW_DRAWER_KEYS)),
    }),
    ...('day' in report && { day: day && without(day, DAY_ROW_DRAWER_KEYS) }),
    ...('dayReport' in report && { dayReport: dayReport && blindView(dayReport as Fields) }),
  };
}

const without = (record: object, keys: Set<string>): Fields =>
  Object.fromEntries(Object.entries(record).filter(([key]) => !keys.has(key)));
