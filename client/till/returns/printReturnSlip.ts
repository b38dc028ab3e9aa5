import { translate as t } from '../../app/language';
import { tellPrintProblem } from '../../printing/notices';
import { printReportSlip } from '../../printing/printReportSlip';
import { type ReturnSlip, returnSlipHtml } from '../../receipts/slips/returnSlip';
import { tillSettings } from '../settings';

export async function printReturnSlip(slip: ReturnSlip): Promise<void> {
  const businessName = tillSettings.get().value?.business_name;
  tellPrintProblem(await printReportSlip(returnSlipHtml(slip, { title: t('Return Receipt'), businessName })));
}
