import type { LossReport } from '../../../shared/reports/loss';
import type { ReportTile } from '../figures/ReportTiles';

export const LOSS_PATH = '/api/reports/loss';

/** The server lists no more orders than this. */
export const LONGEST_LIST = 200;

/** A loss that grows is bad, and without a comparison there is no badge. */
export const lossTile = (
  { totals, growth }: LossReport,
  of: keyof NonNullable<LossReport['growth']>,
  label: string,
  hint?: string,
): ReportTile => ({ label, money: totals[of], hint, growth: growth?.[of], invert: true });
