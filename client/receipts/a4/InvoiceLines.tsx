import { lineTaxLabel } from '../../../shared/money/labels';
import { lineCostOf, lineDiscountOf } from '../../../shared/money/lines';
import { lineText } from '../../app/shop/lineText';
import { variantText } from '../../options/line';
import { bilingual } from '../bilingual';
import { amount, printedOptions } from '../figures';
import type { ReceiptData, ReceiptLine } from '../receiptData';

export const InvoiceLines = ({ receipt }: { receipt: ReceiptData }) => (
  <table className="a4-lines">
    <thead>
      <tr>
        <th>#</th>
        <th>{bilingual('الصنف', 'Item')}</th>
        <th>{bilingual('الكمية', 'Qty')}</th>
        <th>{bilingual('سعر الوحدة', 'Unit')}</th>
        <th>{bilingual('الخصم', 'Disc.')}</th>
        <th>{bilingual('الإجمالي', 'Amount')}</th>
      </tr>
    </thead>
    <tbody>
      {receipt.items.map((line, at) => (
        <tr key={at}>
          <td>{at + 1}</td>
          <td>
            <Sold line={line} showNotes={receipt.showNotes} />
          </td>
          <td>{line.quantity}</td>
          <td>{amount(line.price)}</td>
          <td>{lineDiscountOf(line) > 0 ? amount(lineDiscountOf(line)) : '—'}</td>
          <td>
            <b className="a4-fig">{amount(lineCostOf(line))}</b>
          </td>
        </tr>
      ))}
    </tbody>
  </table>
);

function Sold({ line, showNotes }: { line: ReceiptLine; showNotes?: boolean }) {
  const taxLabel = lineTaxLabel(line);
  const variant = variantText(line);
  return (
    <>
      <b>
        <bdi>{lineText(line.name)}</bdi>
      </b>{' '}
      {taxLabel && (
        <span className="a4-tag">
          <bdi>{taxLabel}</bdi>
        </span>
      )}
      {variant && (
        <small>
          <bdi>{variant}</bdi>
        </small>
      )}
      {showNotes && line.note?.trim() && (
        <small>
          <b>
            ✎ <bdi>{lineText(line.note)}</bdi>
          </b>
        </small>
      )}
      {printedOptions(line, showNotes).map(({ name, adds }, at) => (
        <small key={at}>
          + <bdi>{name}</bdi>
          {adds > 0 && ` (${amount(adds)})`}
        </small>
      ))}
    </>
  );
}
