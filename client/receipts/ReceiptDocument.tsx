import type { ReceiptData } from './receiptData';
import { ReceiptView } from './thermal/ReceiptView';

/** The receipt as it suits this device's paper. */
export const ReceiptDocument = ({ receipt }: { receipt: ReceiptData }) => <ReceiptView receipt={receipt} />;
