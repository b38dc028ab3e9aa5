import type { OutputType } from '../../../shared/stock/yield';
import { phrase } from '../../i18n/language';
import { formatQty, ltr } from '../../ui/format';

export const OUTPUT_LABELS: Record<OutputType, string> = {
  primary: phrase('Primary|output'),
  secondary: phrase('Secondary'),
  waste: phrase('Waste'),
};

export const percentText = (value: number | null): string =>
  value === null ? '—' : ltr(`${formatQty(Math.round(value * 10) / 10)}%`);

const TOLERATED_POINTS = 5;

/** Whether a run gave so much less than its recipe that somebody should look. */
export const fellShort = (actual: number, standard: number | null): boolean =>
  standard !== null && standard - actual > TOLERATED_POINTS;
