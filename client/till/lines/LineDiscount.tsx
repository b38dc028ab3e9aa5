import { X } from 'lucide-react';
import { useState } from 'react';
import { type Discount, lineDiscountOf } from '../../../shared/money/lines';
import { useLang } from '../../app/language';
import { IconButton } from '../../ui/Button';
import { ChoiceButtons } from '../../ui/ChoiceButtons';
import { Num } from '../../ui/Figures';
import { Form } from '../../ui/Form';
import { formatAmount } from '../../ui/format';
import { QuantityField } from '../../ui/NumberFields';
import { numberText, readNumber } from '../../ui/typed';
import type { CartLine } from '../cart/line';

type Type = 'percent' | 'fixed';

export function DiscountTypes({ type, onChange }: { type: Type; onChange: (type: Type) => void }) {
  const { t } = useLang();
  return (
    <ChoiceButtons
      look="bar"
      label={t('Discount')}
      value={type}
      onChange={onChange}
      choices={[
        { value: 'percent', label: '%' },
        { value: 'fixed', label: t('JOD') },
      ]}
    />
  );
}

/** The cashier's own discount on a line; it counts as soon as it is typed. */
export function LineDiscount({ line, onApply }: { line: CartLine; onApply: (discount: Discount) => void }) {
  const { t } = useLang();
  const { lineDiscount } = line;
  const [type, setType] = useState<Type>(lineDiscount?.type === 'fixed' ? 'fixed' : 'percent');
  const [text, setText] = useState(numberText(lineDiscount?.value));
  const value = Math.max(0, readNumber(text) || 0);
  const apply = () => onApply({ type, value });

  return (
    <Form onSave={apply} className="my-1 flex flex-[1_0_100%] items-center gap-2">
      <DiscountTypes
        type={type}
        onChange={next => {
          setType(next);
          onApply({ type: next, value });
        }}
      />
      <QuantityField
        label={t('Discount')}
        hideLabel
        className="min-w-0 flex-1"
        placeholder="0"
        value={text}
        onChange={setText}
        onLeave={apply}
        input={{ autoFocus: true }}
      />
      {lineDiscount && (
        <>
          <Num className="tv-ok tv-strong">−{formatAmount(lineDiscountOf(line))}</Num>
          <IconButton
            icon={X}
            label={t('Remove discount')}
            onPointerDown={event => event.preventDefault()} // or leaving the box applies it first
            onClick={() => {
              setText('');
              onApply({ type, value: 0 });
            }}
          />
        </>
      )}
    </Form>
  );
}
