import { ArrowDownToLine, ArrowUpFromLine } from 'lucide-react';
import { useState } from 'react';
import { NO_ANSWER } from '../../app/api';
import { notifier } from '../../app/NotifyProvider';
import { useLang } from '../../i18n/language';
import { Button, Buttons } from '../../ui/Button';
import { ChoiceButtons } from '../../ui/ChoiceButtons';
import { Sheet } from '../../ui/Dialog';
import { Form } from '../../ui/Form';
import { NumberPad } from '../../ui/NumberPad';
import { Note } from '../../ui/States';
import { TextField } from '../../ui/TextField';
import { readNumber } from '../../ui/typed';
import { CountField } from './CountField';
import { addCashMovement, type CashMove } from './shiftClient';

/** Cash that goes into the drawer or out of it without a sale: a supplier is paid, change is topped up. */
export function CashMovementModal({ onClose }: { onClose: () => void }) {
  const { t } = useLang();
  const { notify } = notifier();
  const [type, setType] = useState<CashMove['type']>('out');
  const [amount, setAmount] = useState('');
  const [reason, setReason] = useState('');
  const [busy, setBusy] = useState(false);
  /** The same once more is the same movement; anything else would be another one. */
  const [unheard, setUnheard] = useState(false);

  async function record() {
    const value = readNumber(amount) ?? 0;
    if (!(value > 0)) return notify(t('Enter a positive amount.'), 'warning');
    setBusy(true);
    const reply = await addCashMovement({ type, amount: value, reason });
    setBusy(false);
    if (!reply) return;
    const lost = !reply.ok && reply.code === NO_ANSWER;
    setUnheard(lost);
    if (lost) return;
    if (!reply.ok) return notify(reply.error, 'error');
    if (reply.data.duplicate && !unheard) {
      return notify(t('This was recorded a moment ago. If it is another one, record it again.'), 'warning');
    }
    notify(type === 'out' ? t('Cash out recorded.') : t('Cash in recorded.'), 'success');
    onClose();
  }

  return (
    <Sheet title={t('Cash Movement')} closeButton locked={busy} onClose={onClose}>
      <Form onSave={record} className="grid gap-4">
        <ChoiceButtons
          look="bar"
          label={t('Cash Movement')}
          value={type}
          onChange={setType}
          disabled={unheard}
          choices={[
            { value: 'out', label: t('Cash Out'), icon: ArrowUpFromLine },
            { value: 'in', label: t('Cash In'), icon: ArrowDownToLine },
          ]}
        />
        <div className="tv-tender">
          <div className="tv-tender-main">
            <CountField
              first
              label={t('Amount (JOD)')}
              unit=""
              value={amount}
              onChange={setAmount}
              disabled={unheard}
            />
            <TextField
              label={t('Reason (optional)')}
              placeholder={t('e.g. supplier payment, change top-up')}
              maxLength={120}
              value={reason}
              onChange={setReason}
              disabled={unheard}
            />
          </div>
          <NumberPad value={amount} onChange={setAmount} disabled={unheard} />
        </div>
        {unheard && <Note tone="warn">{t('No answer came. Record it again: it is booked only once.')}</Note>}
        <Buttons onCancel={onClose} busy={busy}>
          <Button type="submit" kind="primary" size="lg" busy={busy} disabled={amount === ''}>
            {t('Record')}
          </Button>
        </Buttons>
      </Form>
    </Sheet>
  );
}
