/** How a receipt or a slip came out. Printing never throws: the sale stands whatever the printer does. */
export type PrintOutcome =
  /** skipped: the device has no receipt printer, so nothing was printed. */
  | { ok: true; skipped?: boolean }
  /** `error` may be empty; then the printer's name says where to look. `missing`: this computer does not have it. */
  | { ok: false; error: string; printer: string; missing?: string };

/** What the list of due paper keeps. */
export const reasonOf = (outcome: PrintOutcome): string =>
  outcome.ok ? '' : (outcome.missing ?? outcome.error);
