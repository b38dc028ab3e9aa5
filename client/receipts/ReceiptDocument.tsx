import { lazy } from 'react';
import { loadReceiptLayout, type ReceiptLayout } from './design/layout';
import { isA4ReceiptMode } from './paperMode';
import type { ReceiptData } from './receiptData';
import { ReceiptView } from './thermal/ReceiptView';

const InvoiceA4View = lazy(async () => ({ default: (await import('./a4/InvoiceA4View')).InvoiceA4View }));
const BlockReceiptView = lazy(async () => ({
  default: (await import('./design/BlockReceiptView')).BlockReceiptView,
}));

/** The receipt as it suits this device's paper. */
export const ReceiptDocument = ({ receipt }: { receipt: ReceiptData }) =>
  isA4ReceiptMode() ? <InvoiceA4View receipt={receipt} /> : <ThermalReceipt receipt={receipt} />;

/** As this device has designed it, or with the given design. */
export function ThermalReceipt({
  receipt,
  layout = loadReceiptLayout(),
}: {
  receipt: ReceiptData;
  layout?: ReceiptLayout | null;
}) {
  if (!layout?.enabled) return <ReceiptView receipt={receipt} />;
  return <BlockReceiptView receipt={receipt} layout={layout} />;
}
