import type { OutputType } from '../../../shared/stock/yield';
import { phrase } from '../../i18n/language';
import { bidiIsolate, formatQty, ltr } from '../../ui/format';
import { amountText } from '../amounts';

export const OUTPUT_LABELS: Record<OutputType, string> = {
  primary: phrase('Primary|output'),
  secondary: phrase('Secondary'),
  waste: phrase('Waste'),
};

type Amount = { quantity: number; unit: string | null; name: string | null };

/** "2.5 kg flour" */
export const goodsText = ({ quantity, unit, name }: Amount): string =>
  `${amountText(quantity, unit)} ${bidiIsolate(name ?? '?')}`;

export const percentText = (value: number | null): string =>
  value === null ? '—' : ltr(`${formatQty(Math.round(value * 10) / 10)}%`);
