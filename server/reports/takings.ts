import { DOW_KEYS, HOUR_KEYS, type PeakMatrix, type Takings } from '../../shared/reports/figures';

export const noTakings = (): Takings => ({ orders: 0, revenue: 0 });

export function addOrder(takings: Takings, total: number): void {
  takings.orders += 1;
  takings.revenue += total;
}

export const emptyPeakMatrix = (): PeakMatrix => DOW_KEYS.map(() => HOUR_KEYS.map(noTakings));

/** One figure of some rows, added up. */
export const totalOf = <Figure extends string>(
  rows: Record<Figure, number | null>[],
  figure: Figure,
): number => rows.reduce((sum, row) => sum + (row[figure] ?? 0), 0);
