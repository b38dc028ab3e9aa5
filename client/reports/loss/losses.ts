import type { LossReport } from '../../../shared/reports/loss';

export const LOSS_PATH = '/api/reports/loss';

/** The server lists no more orders than this. */
export const LONGEST_LIST = 200;

/** For a tile: a loss that grows is bad, and without a comparison there is no badge. */
export const lossGrowth = ({ growth }: LossReport, of: keyof NonNullable<LossReport['growth']>) => ({
  growth: growth?.[of],
  invert: true,
});
