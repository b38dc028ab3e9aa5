import type { ReportWindow } from '../../../../server/sales/window';
import { addDaysYmd } from '../../../../shared/days';
import { r3 } from '../../../../shared/money/fils';
import type { Taxed } from '../../../../shared/web/accounting';
import { badRequest, readDay } from '../payroll/bodies';

/** Two days, both included, and the instants between their midnights. */
export type Period = ReportWindow & { from: string; to: string };

/** The page sends no time zone, so the days are those of this server's clock. */
export function readPeriod(query: Record<string, unknown>): Period {
  const [from, to] = [readDay(query.from), readDay(query.to)];
  if (from > to || to >= '9999') throw badRequest('Invalid date.');
  const midnight = (day: string) => new Date(`${day}T00:00:00`).toISOString();
  return { from, to, fromISO: midnight(from), toISO: midnight(addDaysYmd(to, 1)) };
}

export const taxed = (gross: number, tax: number): Taxed => ({
  net: r3(r3(gross) - r3(tax)),
  tax: r3(tax),
  gross: r3(gross),
});
