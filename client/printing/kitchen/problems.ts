import { formatOrderRef } from '../../../shared/orders/reference';
import { notifier } from '../../app/notifier';
import { builtInNames } from '../../app/shop/builtInNames';
import { translate as t } from '../../i18n/language';
import type { KitchenFailure } from './printTickets';

type Order = { orderId?: string; orderSeq?: number | null };

/** What fails also waits on the banner. Where the server could not keep it, the notice stands until somebody acts. */
export function tellKitchenProblems(failures: KitchenFailure[], isCancel: boolean, lost?: Order): void {
  const order = lost && { order: formatOrderRef(lost.orderSeq, lost.orderId) };
  for (const failure of failures.filter(({ printer }) => printer || order))
    notifier().notify(failureText(failure, isCancel), 'error', t('Printing problem'), order);
}

function failureText({ category, printer }: KitchenFailure, isCancel: boolean): string {
  const dept = builtInNames(category, t);
  if (!printer) return t('The kitchen printers could not be read. Tell the kitchen yourself.');
  return isCancel
    ? t('Cancel notice failed — check printer "{printer}".', { printer })
    : t('Kitchen ticket failed for {dept} — check printer "{printer}".', { dept, printer });
}
