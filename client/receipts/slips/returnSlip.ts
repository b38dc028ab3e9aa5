import { r3 } from '../../../shared/money/fils';
import { paymentMethodLabel } from '../../app/paymentMethods';
import { translate as t } from '../../i18n/language';
import { html } from '../html';
import { reportSlipHtml, type SlipHead, slipRow, slipSection, slipTable } from './slip';

export type ReturnSlip = {
  /** As the receipt has it, without the #. */
  orderRef: string;
  cashierName?: string;
  items: { name?: string; quantity: number }[];
  /** What the customer gets back. */
  amount: number;
  method: string;
  reason?: string;
};

export function returnSlipHtml(slip: ReturnSlip, head: SlipHead): string {
  const { orderRef, cashierName, items, amount, method, reason } = slip;
  const lines = items.map(({ name, quantity }) => [html`<bdi>${name}</bdi>`, r3(quantity)]);
  return reportSlipHtml(head, [
    slipRow(t('Order #'), `#${orderRef}`),
    ...(cashierName ? [slipRow(t('Cashier'), cashierName)] : []),
    ...slipSection(t('Returned Items'), slipTable([t('Item'), t('Qty')], lines)),
    html`<div class="sl-gap"></div>`,
    slipRow(t('Refund amount'), amount, { strong: true }),
    slipRow(t('Refund method'), paymentMethodLabel(method, t)),
    ...(reason ? [slipRow(t('Reason'), reason)] : []),
  ]);
}
