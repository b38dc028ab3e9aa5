import { embedFonts } from './embedFonts';
import { type Paper, paper } from './paper';
import type { PrintOutcome } from './printOutcome';
import { printTransport } from './transports';

/** Prints a slip of `receipts/slips/`, such as `paper => paper.returnSlipHtml(…)`, on this device's receipt printer. */
export async function printReportSlip(slip: (paper: Paper) => string): Promise<PrintOutcome> {
  try {
    const { printSlip } = await printTransport();
    return await printSlip(await embedFonts(slip(await paper())));
  } catch (error) {
    return { ok: false, error: (error as Error).message, printer: '' };
  }
}
