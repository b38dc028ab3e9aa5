import { formatOrderRef } from '../../shared/orders/reference';
import { notifier } from '../app/NotifyProvider';
import { translate as t } from '../i18n/language';
import type { CancelledLines } from './kitchen/printCancelNotice';
import type { KitchenFailure } from './kitchen/printTickets';
import type { KitchenOrder } from './kitchen/routeKitchenTickets';
import type { PrintOutcome } from './printOutcome';
import { printKitchenCancel, printKitchenTickets } from './printSale';
import {
  forgetUnprinted,
  type KitchenPaper,
  keepUnprinted,
  type Unprinted,
  unprintedPaper,
} from './unprinted';

/** Says what went wrong with a receipt or a slip; of a good print nothing. */
export function tellPrintProblem(outcome: PrintOutcome): void {
  if (!outcome.ok) {
    const { error, printer } = outcome;
    tell(error || t('Receipt printing failed — check printer "{printer}".', { printer }), 'error');
  } else if (outcome.skipped) {
    tell(t('No receipt printer is set up on this device — open Devices & Printers.'), 'warning');
  }
}

/** Prints an order's tickets in the kitchen. What does not come out waits in a notice, to be printed again. */
export const printInKitchen = (ticket: KitchenOrder): Promise<void> => printPaper({ ticket });

/** The same for what the kitchen is not to cook any more. */
export const printCancelInKitchen = (cancel: CancelledLines): Promise<void> => printPaper({ cancel });

async function printPaper(paper: KitchenPaper): Promise<void> {
  const failures =
    'ticket' in paper ? await printKitchenTickets(paper.ticket) : await printKitchenCancel(paper.cancel);
  for (const failure of failures) tellOfUnprinted(keepUnprinted(onlyOn(paper, failure.printer), failure));
}

/** The other printers have theirs. */
const onlyOn = (paper: KitchenPaper, printer: string): KitchenPaper =>
  'ticket' in paper
    ? { ticket: { ...paper.ticket, onlyOn: printer } }
    : { cancel: { ...paper.cancel, onlyOn: printer } };

/** For a page that was loaded again: the notices are gone, and the kitchen still has no paper. */
export const remindOfUnprinted = (): void => unprintedPaper().forEach(tellOfUnprinted);

function tellOfUnprinted({ id, paper, failure }: Unprinted): void {
  const isCancel = 'cancel' in paper;
  const { orderId, orderSeq } = isCancel ? paper.cancel : paper.ticket;
  const forget = () => forgetUnprinted(id);
  notifier().notify(failureText(failure, isCancel), 'error', t('Printing problem'), {
    order: formatOrderRef(orderSeq, orderId),
    printAgain: () => printPaper(paper).then(forget),
    giveUp: forget,
  });
}

/** Of a ticket that the server's queue keeps. */
export function tellKitchenProblems(failures: KitchenFailure[], isCancel: boolean): void {
  for (const failure of failures) tell(failureText(failure, isCancel), 'error');
}

function failureText({ category: dept, printer }: KitchenFailure, isCancel: boolean): string {
  if (!printer) return t('The kitchen printers could not be read. Tell the kitchen yourself.');
  return isCancel
    ? t('Cancel notice failed — check printer "{printer}".', { printer })
    : t('Kitchen ticket failed for {dept} — check printer "{printer}".', { dept, printer });
}

const tell = (text: string, kind: 'error' | 'warning') =>
  notifier().notify(text, kind, t('Printing problem'));
