import { lazy } from 'react';
import { isA4ReceiptMode } from './paperMode';
import type { ReceiptData } from './receiptData';
import { ReceiptView } from './thermal/ReceiptView';

const InvoiceA4View = lazy(async () => ({ default: (await import('./a4/InvoiceA4View')).InvoiceA4View }));

/** The receipt as it suits this device's paper. */
export const ReceiptDocument = ({ receipt }: { receipt: ReceiptData }) =>
  isA4ReceiptMode() ? <InvoiceA4View receipt={receipt} /> : <ReceiptView receipt={receipt} />;
