import type { ReactNode } from 'react';
import { lineTaxLabel } from '../../../shared/money/labels';
import { lineCostOf, lineDiscountOf } from '../../../shared/money/lines';
import { lineText } from '../../app/shop/lineText';
import { variantText } from '../../options/line';
import { amount, minus, printedOptions } from '../figures';
import type { ReceiptData, ReceiptLine } from '../receiptData';
import { Detail } from './rows';
import type { ReceiptWords } from './words';

type Props = { receipt: ReceiptData; words: ReceiptWords; header?: boolean; style?: 'detailed' | 'oneLine' };

export function Items({ receipt, words, header = true, style = 'detailed' }: Props) {
  const Item = style === 'oneLine' ? ShortItem : DetailedItem;
  return (
    <section className="tp-items">
      {header && (
        <div className="tp-th">
          <Caption text={words.item} />
          <Caption text={words.amount} />
        </div>
      )}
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

function DetailedItem({ line, showNotes, words }: ItemProps) {
  const variant = variantText(line);
  return (
    <Item line={line} name={<bdi>{lineText(line.name)}</bdi>}>
      <LineDiscount line={line} words={words} />
      {variant && (
        <Detail>
          <bdi>{variant}</bdi>
        </Detail>
      )}
      <Options line={line} showNotes={showNotes} />
      <Note line={line} showNotes={showNotes} />
      <Detail>
        <bdi dir="ltr">
          {line.quantity} × {amount(line.price)} JOD
          <TaxLabel line={line} />
        </bdi>
      </Detail>
    </Item>
  );
}

function ShortItem({ line, showNotes, words }: ItemProps) {
  const variant = variantText(line);
  const name = (
    <>
      <bdi dir="ltr">{line.quantity}×</bdi> <bdi>{lineText(line.name)}</bdi>
      {variant && (
        <>
          {' '}
          (<bdi>{variant}</bdi>)
        </>
      )}
      <TaxLabel line={line} />
    </>
  );
  return (
    <Item line={line} name={name}>
      <Options line={line} showNotes={showNotes} />
      <LineDiscount line={line} words={words} />
      <Note line={line} showNotes={showNotes} />
    </Item>
  );
}

const Item = ({ line, name, children }: { line: ReceiptLine; name: ReactNode; children: ReactNode }) => (
  <div className="tp-item">
    <span>{name}</span>
    <span className="tp-fig">{amount(lineCostOf(line))}</span>
    <div className="tp-more">{children}</div>
  </div>
);

function LineDiscount({ line, words }: ItemProps) {
  const discount = lineDiscountOf(line);
  return discount > 0 && <Detail value={minus(discount)}>{words.lineDiscount}</Detail>;
}

const Options = ({ line, showNotes }: Omit<ItemProps, 'words'>) =>
  printedOptions(line, showNotes).map(({ name, adds }, at) => (
    <Detail key={at} value={adds > 0 ? amount(adds) : ''}>
      + <bdi>{name}</bdi>
    </Detail>
  ));

const Note = ({ line, showNotes }: Omit<ItemProps, 'words'>) =>
  showNotes &&
  line.note?.trim() && (
    <Detail>
      ✎ <bdi>{lineText(line.note)}</bdi>
    </Detail>
  );

function TaxLabel({ line }: { line: ReceiptLine }) {
  const label = lineTaxLabel(line);
  return (
    label && (
      <>
        {' · '}
        <bdi>{label}</bdi>
      </>
    )
  );
}
