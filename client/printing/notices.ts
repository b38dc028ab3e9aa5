import { notifier } from '../app/NotifyProvider';
import { translate as t } from '../i18n/language';
import type { KitchenFailure } from './kitchen/printTickets';
import type { PrintOutcome } from './printOutcome';

/** Says what went wrong with a receipt or a slip; of a good print nothing. */
export function tellPrintProblem(outcome: PrintOutcome): void {
  if (!outcome.ok) {
    const { error, printer } = outcome;
    tell(error || t('Receipt printing failed — check printer "{printer}".', { printer }), 'error');
  } else if (outcome.skipped) {
    tell(t('No receipt printer is set up on this device — open Devices & Printers.'), 'warning');
  }
}

/** The same for the tickets of an order. */
export function tellKitchenProblems(failures: KitchenFailure[]): void {
  for (const { category: dept, printer } of failures) {
    tellOfPrinter(
      printer,
      t('Kitchen ticket failed for {dept} — check printer "{printer}".', { dept, printer }),
    );
  }
}

/** The same for what the kitchen is not to cook any more. */
export function tellCancelProblems(failures: KitchenFailure[]): void {
  for (const { printer } of failures) {
    tellOfPrinter(printer, t('Cancel notice failed — check printer "{printer}".', { printer }));
  }
}

const tellOfPrinter = (printer: string, text: string) =>
  tell(printer ? text : t('The kitchen printers could not be read. Tell the kitchen yourself.'), 'error');

const tell = (text: string, kind: 'error' | 'warning') =>
  notifier().notify(text, kind, t('Printing problem'));
