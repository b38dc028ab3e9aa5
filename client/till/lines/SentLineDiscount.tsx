import { Check, Gift, X } from 'lucide-react';
import { useState } from 'react';
import type { Discount } from '../../../shared/money/lines';
import { useLang } from '../../app/language';
import { Button, IconButton } from '../../ui/Button';
import { Form } from '../../ui/Form';
import { QuantityField } from '../../ui/NumberFields';
import type { CartLine } from '../cart/line';
import { DiscountAmount, DiscountTypes, useTypedDiscount } from './LineDiscount';

type Props = {
  line: CartLine;
  onApply: (discount: Discount) => Promise<unknown>;
  onClose: () => void;
};

/** Nothing counts until it is applied: each time a manager is asked. */
export function SentLineDiscount({ line, onApply, onClose }: Props) {
  const { t } = useLang();
  const { type, setType, text, setText, value } = useTypedDiscount(line);
  const [busy, setBusy] = useState(false);

  async function apply(discount: Discount) {
    if (busy) return;
    setBusy(true);
    await onApply(discount);
    setBusy(false);
  }

  function giveAway() {
    setType('percent');
    setText('100');
    apply({ type: 'percent', value: 100 });
  }

  return (
    <Form onSave={() => apply({ type, value })} className="my-1 grid flex-[1_0_100%] gap-2">
      <div className="flex items-center gap-2">
        <DiscountTypes type={type} onChange={setType} />
        <QuantityField
          label={t('Discount')}
          hideLabel
          className="min-w-0 flex-1"
          placeholder="0"
          disabled={busy}
          value={text}
          onChange={setText}
          input={{ autoFocus: true, onKeyDown: event => event.key === 'Escape' && onClose() }}
        />
        <Button type="submit" icon={Check} busy={busy} disabled={value === 0}>
          {t('Apply discount')}
        </Button>
      </div>
      <div className="flex items-center gap-2">
        <Button icon={Gift} disabled={busy} onClick={giveAway}>
          {t('Complimentary (100%)')}
        </Button>
        {line.lineDiscount && (
          <>
            <span className="ms-auto">
              <DiscountAmount line={line} />
            </span>
            <IconButton
              icon={X}
              label={t('Remove discount')}
              disabled={busy}
              onClick={() => apply({ type, value: 0 })}
            />
          </>
        )}
      </div>
    </Form>
  );
}
