import { embedFonts } from './embedFonts';
import type { PrintOutcome } from './printOutcome';
import { printRoad } from './roads';

/** Prints a slip of `receipts/slips/` on this device's receipt printer. */
export async function printReportSlip(html: string): Promise<PrintOutcome> {
  try {
    return await printRoad().printSlip(await embedFonts(html));
  } catch (error) {
    return { ok: false, error: (error as Error).message, printer: '' };
  }
}
