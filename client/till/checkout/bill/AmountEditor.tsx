import { X } from 'lucide-react';
import { useState } from 'react';
import type { Discount } from '../../../../shared/money/lines';
import { useLang } from '../../../app/language';
import { IconButton } from '../../../ui/Button';
import { Form } from '../../../ui/Form';
import { QuantityField } from '../../../ui/NumberFields';
import { numberText, readNumber } from '../../../ui/typed';
import { NO_DISCOUNT } from '../../cart/sale';
import { DiscountTypes } from '../../lines/LineDiscount';

type Props = { label: string; amount: Discount; onApply: (amount: Discount) => void };

/** What is given or added on the whole bill: a share of it, or dinars. It counts when the box is left. */
export function AmountEditor({ label, amount, onApply }: Props) {
  const { t } = useLang();
  const type = amount.type === 'fixed' ? 'fixed' : 'percent';
  const [text, setText] = useState(amount.value > 0 ? numberText(amount.value) : '');

  function apply() {
    const value = readNumber(text) ?? 0;
    if (Number.isNaN(value)) return; // the box says that it is no number
    onApply(value > 0 ? { type, value } : NO_DISCOUNT);
  }

  return (
    <Form onSave={apply} className="tv-adjust-editor">
      <DiscountTypes type={type} onChange={next => onApply({ ...amount, type: next })} />
      <QuantityField
        label={label}
        hideLabel
        className="min-w-0 flex-1"
        placeholder="0"
        value={text}
        onChange={setText}
        onLeave={apply}
        input={{ autoFocus: true }}
      />
      {amount.value > 0 && (
        <IconButton
          icon={X}
          label={t('Remove')}
          onPointerDown={event => event.preventDefault()} // or leaving the box applies it first
          onClick={() => {
            setText('');
            onApply(NO_DISCOUNT);
          }}
        />
      )}
    </Form>
  );
}
