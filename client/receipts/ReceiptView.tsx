import { lineDiscountOf, lineGrossOf } from '../../shared/money/lines';
import { formatOrderRef } from '../../shared/orders/reference';
import type { ReceiptData } from './receiptData';

/** The receipt of the paper roll. */
export function ReceiptView({ receipt }: { receipt: ReceiptData }) {
  return (
    <article className="print-receipt">
      <h1>{receipt.businessName || 'My Business'}</h1>
      <p>Order # {formatOrderRef(receipt.orderSeq, receipt.orderId)}</p>
      {receipt.items.map((line, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a receipt is drawn once
        <p key={index}>
          {line.quantity} × {line.name} {(lineGrossOf(line) - lineDiscountOf(line)).toFixed(3)}
        </p>
      ))}
      <p>TOTAL {receipt.finalTotal.toFixed(3)} JOD</p>
    </article>
  );
}
