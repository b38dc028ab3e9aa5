import { Printer } from 'lucide-react';
import type { Ref } from 'react';
import { useLang } from '../../i18n/language';
import { Button, Buttons } from '../../ui/Button';

type Props = {
  onCancel: () => void;
  onSave: (print: boolean) => void;
  first?: boolean;
  ref?: Ref<HTMLButtonElement>;
};

/** Books the sale, with or without a receipt for the customer. */
export function SaveButtons({ onCancel, onSave, first, ref }: Props) {
  const { t } = useLang();
  return (
    <Buttons onCancel={onCancel}>
      <Button size="lg" onClick={() => onSave(false)}>
        {t('Save only')}
      </Button>
      <Button ref={ref} kind="primary" size="lg" icon={Printer} first={first} onClick={() => onSave(true)}>
        {t('Save & Print')}
      </Button>
    </Buttons>
  );
}
