/** Everything that is drawn for the receipt printer; `printing/paper.ts` fetches it. */
export { ReceiptDocument } from './ReceiptDocument';
export { dayReportSlipHtml } from './slips/dayReportSlip';
export { reservationSlipHtml } from './slips/reservationSlip';
export { returnSlipHtml } from './slips/returnSlip';
export { shiftReportSlipHtml } from './slips/shiftReportSlip';
