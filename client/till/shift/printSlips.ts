import { translate as t } from '../../app/language';
import { tellPrintProblem } from '../../printing/notices';
import { printReportSlip } from '../../printing/printReportSlip';
import { dayReportSlipHtml } from '../../receipts/slips/dayReportSlip';
import { shiftReportSlipHtml } from '../../receipts/slips/shiftReportSlip';
import { tillSettings } from '../settings';
import type { ClosedShift } from './closeShift';

/** The shift's report, and the day's when it ended. Nobody gets one from whom the drawer's figures are hidden. */
export async function printSlips(closed: ClosedShift): Promise<void> {
  if (closed.blindClose) return;
  const businessName = tillSettings.get().value?.business_name;
  const shift = shiftReportSlipHtml(closed, { title: t('Shift End Report'), businessName });
  tellPrintProblem(await printReportSlip(shift));
  if (!closed.dayReport) return;
  const day = dayReportSlipHtml(closed.dayReport, { title: t('End of Day Report'), businessName });
  tellPrintProblem(await printReportSlip(day));
}
