import { Minus, Plus } from 'lucide-react';
import { useState } from 'react';
import type { Customer, PointsReply, PointsRequest } from '../../shared/customers';
import { api } from '../app/api';
import { notifier } from '../app/NotifyProvider';
import { useLang } from '../i18n/language';
import { useAction } from '../office/useAction';
import { Button, Buttons } from '../ui/Button';
import { Dialog } from '../ui/Dialog';
import { formatQty } from '../ui/format';
import { TextField } from '../ui/TextField';
import { readNumber } from '../ui/typed';

/** No form: Enter could not know whether to add or to subtract. */
export function LoyaltyAdjustModal({ customer, onClose }: { customer: Customer; onClose: () => void }) {
  const { t } = useLang();
  const [typed, setTyped] = useState('');
  const [notes, setNotes] = useState('');
  const { run, isBusy } = useAction();

  async function adjust(sign: 1 | -1) {
    const points = sign * Math.floor(readNumber(typed) ?? 0);
    if (!(points * sign > 0)) return notifier().notify(t('Enter a positive number of points.'), 'error');
    const reply = await run({
      key: `adjust:${points}`,
      send: client_tx_id =>
        api.post<PointsReply, PointsRequest>(
          `/api/customers/${encodeURIComponent(customer.id)}/loyalty/adjust`,
          { points, notes, client_tx_id },
          { as: 'staff', failure: t('Could not save the setting.') },
        ),
    });
    if (reply?.ok) onClose();
  }

  return (
    <Dialog
      title={
        <>
          {t('Adjust points')} — <bdi>{customer.name}</bdi>
        </>
      }
      description={t('Current balance: {pts} points', { pts: formatQty(customer.loyalty_points) })}
      locked={isBusy()}
      onClose={onClose}
    >
      <TextField label={t('Points')} kind="number" value={typed} onChange={setTyped} />
      <TextField label={t('Reason (optional)')} maxLength={200} value={notes} onChange={setNotes} />
      <Buttons>
        <Button icon={Minus} disabled={isBusy()} onClick={() => adjust(-1)}>
          {t('Subtract')}
        </Button>
        <Button kind="primary" icon={Plus} disabled={isBusy()} onClick={() => adjust(1)}>
          {t('Add points')}
        </Button>
      </Buttons>
    </Dialog>
  );
}
