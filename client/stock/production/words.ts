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
