import { lineTaxLabel } from '../../../shared/money/labels';
import { lineDiscountOf } from '../../../shared/money/lines';
import { amount, minus } from '../figures';
import { lineAmount, printedOptions, variantText } from '../lineTexts';
import type { ReceiptData, ReceiptLine } from '../receiptData';
import { Detail } from './rows';
import type { ReceiptWords } from './words';

export function Items({ receipt, words }: { receipt: ReceiptData; words: ReceiptWords }) {
  return (
    <section className="tp-items">
      <div className="tp-th">
        <Caption text={words.item} />
        <Caption text={words.amount} />
      </div>
      {receipt.items.map((line, at) => (
        <Item key={at} line={line} showNotes={receipt.showNotes} words={words} />
      ))}
    </section>
  );
}

/** Only Latin letters are set in spaced capitals; Arabic ones would come apart. */
const Caption = ({ text }: { text: string }) => (
  <bdi>{text.split(/([A-Za-z]+)/).map((part, at) => (at % 2 ? <i key={at}>{part}</i> : part))}</bdi>
);

type ItemProps = { line: ReceiptLine; showNotes?: boolean; words: ReceiptWords };

function Item({ line, showNotes, words }: ItemProps) {
  const discount = lineDiscountOf(line);
  const variant = variantText(line.variant);
  const taxLabel = lineTaxLabel(line);
  return (
    <div className="tp-item">
      <span>
        <bdi>{line.name}</bdi>
      </span>
      <span className="tp-fig">{amount(lineAmount(line))}</span>
      <div className="tp-more">
        {discount > 0 && <Detail value={minus(discount)}>{words.lineDiscount}</Detail>}
        {variant && (
          <Detail>
            <bdi>{variant}</bdi>
          </Detail>
        )}
        {printedOptions(line, showNotes).map(({ name, adds }, at) => (
          <Detail key={at} value={adds > 0 ? amount(adds) : ''}>
            + <bdi>{name}</bdi>
          </Detail>
        ))}
        {showNotes && line.note?.trim() && (
          <Detail>
            ✎ <bdi>{line.note}</bdi>
          </Detail>
        )}
        <Detail>
          <bdi dir="ltr">
            {line.quantity} × {amount(line.price)} JOD
            {taxLabel && (
              <>
                {' · '}
                <bdi>{taxLabel}</bdi>
              </>
            )}
          </bdi>
        </Detail>
      </div>
    </div>
  );
}
