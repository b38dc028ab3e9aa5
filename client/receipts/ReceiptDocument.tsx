import { InvoiceA4View } from './a4/InvoiceA4View';
import { BlockReceiptView } from './design/BlockReceiptView';
import { loadReceiptLayout } from './design/layout';
import { isA4ReceiptMode } from './paperMode';
import type { ReceiptData } from './receiptData';
import { ReceiptView } from './thermal/ReceiptView';

/** The receipt as it suits this device's paper. */
export const ReceiptDocument = ({ receipt }: { receipt: ReceiptData }) =>
  isA4ReceiptMode() ? <InvoiceA4View receipt={receipt} /> : <ThermalReceipt receipt={receipt} />;

/** As this device has designed it. */
export function ThermalReceipt({ receipt }: { receipt: ReceiptData }) {
  const layout = loadReceiptLayout();
  if (!layout?.enabled) return <ReceiptView receipt={receipt} />;
  return <BlockReceiptView receipt={receipt} layout={layout} />;
}
