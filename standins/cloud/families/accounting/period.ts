import type { ReportWindow } from '../../../../server/sales/window';
import { r3 } from '../../../../shared/money/fils';
import type { Taxed } from '../../../../shared/web/accounting';
import { windowOfDates } from '../live/dates';
import { badRequest, readDay } from '../payroll/bodies';

/** Two days, both included, and the instants between their midnights. */
export type Period = ReportWindow & { from: string; to: string };

export function readPeriod(query: Record<string, unknown>): Period {
  const [from, to] = [readDay(query.from), readDay(query.to)];
  if (from > to || to >= '9999') throw badRequest('Invalid date.');
  return { from, to, ...windowOfDates(from, to) };
}

export const taxed = (gross: number, tax: number): Taxed => ({
  net: r3(r3(gross) - r3(tax)),
  tax: r3(tax),
  gross: r3(gross),
});
