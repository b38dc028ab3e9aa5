import { phrase, translate } from '../../i18n/language';

const LABELLED = [
  phrase('reason.waste'),
  phrase('reason.damage'),
  phrase('reason.expiry'),
  phrase('reason.breakage'),
  phrase('reason.loss'),
  phrase('reason.receipt_variance'),
  phrase('reason.transfer_variance'),
  phrase('reason.correction'),
  phrase('reason.stocktake'),
  phrase('reason.opening'),
  phrase('reason.edit'),
  phrase('reason.unit_change'),
  phrase('reason.merge'),
  phrase('reason.other'),
];

/** The code itself where the language has no word for it. */
export function reasonLabel(code: string): string {
  const key = `reason.${code}`;
  const label = LABELLED.includes(key) ? translate(key) : key;
  return label === key ? code : label;
}
