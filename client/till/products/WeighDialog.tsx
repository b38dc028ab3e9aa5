import { useState } from 'react';
import { useLang } from '../../app/language';
import { Button, Buttons } from '../../ui/Button';
import { Dialog } from '../../ui/Dialog';
import { Money } from '../../ui/Figures';
import { Form } from '../../ui/Form';
import { QuantityField } from '../../ui/NumberFields';
import { readNumber } from '../../ui/typed';

type Props = {
  name: string;
  /** For one kilogram. */
  price: number;
  onCancel: () => void;
  onConfirm: (kilograms: number) => void;
};

export function WeighDialog({ name, price, onCancel, onConfirm }: Props) {
  const { t } = useLang();
  const [typed, setTyped] = useState('');
  const weight = readNumber(typed) || 0;
  const valid = weight > 0;

  return (
    <Dialog
      title={<bdi>{name}</bdi>}
      description={
        <>
          <Money value={price} /> / {t('kg')}
        </>
      }
      onClose={onCancel}
      closeOnBackdrop
    >
      <Form onSave={() => valid && onConfirm(weight)} className="grid gap-4">
        <QuantityField
          first
          label={t('Weight')}
          unit={t('kg')}
          placeholder="0.000"
          value={typed}
          onChange={setTyped}
        />
        <p className="tv-result">
          <span>{t('Line total')}</span>
          {valid ? <Money value={price * weight} /> : '—'}
        </p>
        <Buttons>
          <Button kind="quiet" onClick={onCancel}>
            {t('Cancel')}
          </Button>
          <Button type="submit" kind="primary" disabled={!valid}>
            {t('Add to Cart')}
          </Button>
        </Buttons>
      </Form>
    </Dialog>
  );
}
