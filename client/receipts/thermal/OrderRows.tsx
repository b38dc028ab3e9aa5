import { formatOrderRef } from '../../../shared/orders/reference';
import type { ReceiptData } from '../receiptData';
import { Row } from './rows';
import type { ReceiptWords } from './words';

/** Which order it is, and for whom. */
export function OrderRows({ receipt, words }: { receipt: ReceiptData; words: ReceiptWords }) {
  return (
    <>
      <Row label={words.order} value={formatOrderRef(receipt.orderSeq, receipt.orderId)} />
      <Row label={words.cashier} value={receipt.cashierName || 'Cashier'} />
      <CustomerRows receipt={receipt} words={words} />
      <Row label={words.type} value={receipt.orderTypeLabel} />
      <Row label={words.channel} value={receipt.channelName} />
      <Row label={words.table} value={receipt.tableName} />
    </>
  );
}

export const CustomerRows = ({ receipt, words }: { receipt: ReceiptData; words: ReceiptWords }) => (
  <>
    <Row label={words.customer} value={receipt.customerName} />
    <Row label={words.phone} value={receipt.customerPhone} ltr />
    <Row label={words.address} value={receipt.deliveryAddress} long />
    <Row label={words.pickup} value={receipt.dueLabel} />
  </>
);
