import { Plus, Timer } from 'lucide-react';
import { useRef, useState } from 'react';
import { notifier } from '../../app/NotifyProvider';
import { useLoad } from '../../app/useLoad';
import { useLang } from '../../i18n/language';
import { Loaded } from '../../office/Loaded';
import { SettingsCard } from '../../office/SettingsCard';
import { useAction } from '../../office/useAction';
import { type TimerLimits, timerLimitsOf } from '../../orders/elapsed';
import { Button } from '../../ui/Button';
import { Form } from '../../ui/Form';
import { TextField, type TextFieldProps } from '../../ui/TextField';
import { digitsOf } from '../../ui/typed';
import { changeTables, wholeOf } from './requests';

export const NAME_LENGTH = 40;

/** A whole number of at most so many digits. */
export function DigitsField({ digits, onChange, input, ...field }: TextFieldProps & { digits: number }) {
  return (
    <TextField
      {...field}
      kind="number"
      input={{ inputMode: 'numeric', ...input }}
      onChange={text => onChange(digitsOf(text, digits))}
    />
  );
}

export function AddTableForm({ reload }: { reload: () => unknown }) {
  const { t } = useLang();
  const [name, setName] = useState('');
  const [zone, setZone] = useState('');
  const [seats, setSeats] = useState('');
  const nameField = useRef<HTMLInputElement>(null);
  const { run, isBusy } = useAction(reload);

  async function add() {
    if (name.trim() === '') return notifier().notify(t('Table name is required.'), 'error');
    const reply = await run({
      key: 'add',
      send: () => changeTables('post', '', { name, zone, capacity: wholeOf(seats) }),
    });
    if (!reply?.ok) return;
    setName('');
    setSeats('');
    nameField.current?.focus();
  }

  return (
    <Form onSave={add} className="flex flex-wrap items-start gap-2">
      <TextField
        label={t('Name')}
        hideLabel
        placeholder={t('Table name (e.g. T1)')}
        maxLength={NAME_LENGTH}
        value={name}
        onChange={setName}
        input={{ ref: nameField }}
      />
      <TextField
        label={t('Zone')}
        hideLabel
        placeholder={t('Zone (optional)')}
        maxLength={NAME_LENGTH}
        value={zone}
        onChange={setZone}
      />
      <DigitsField
        label={t('Seats')}
        hideLabel
        placeholder={t('Seats')}
        className="w-24"
        digits={2}
        value={seats}
        onChange={setSeats}
      />
      <Button type="submit" icon={Plus} busy={isBusy()}>
        {t('Add')}
      </Button>
    </Form>
  );
}

export function TimerThresholds() {
  const { t } = useLang();
  const settings = useLoad<Parameters<typeof timerLimitsOf>[0]>('/api/business-settings');
  return (
    <SettingsCard
      icon={Timer}
      title={t('Table timer thresholds')}
      description={t('Colour a seated table by how long it has been open: green, then yellow, then red.')}
    >
      <Loaded of={settings}>{stored => <TimerForm limits={timerLimitsOf(stored)} />}</Loaded>
    </SettingsCard>
  );
}

function TimerForm({ limits }: { limits: TimerLimits }) {
  const { t } = useLang();
  const [yellow, setYellow] = useState(String(limits.yellow));
  const [red, setRed] = useState(String(limits.red));
  const { run, isBusy } = useAction();

  async function save() {
    const minutes = { yellow_min: wholeOf(yellow) || 45, red_min: wholeOf(red) || 90 };
    const reply = await run({
      key: 'save',
      send: () => changeTables<typeof minutes>('put', '/timer-settings', minutes),
      done: t('Saved'),
    });
    if (!reply?.ok) return;
    setYellow(String(reply.data.yellow_min));
    setRed(String(reply.data.red_min));
  }

  return (
    <Form onSave={save} className="flex flex-wrap items-end gap-3">
      <DigitsField
        label={t('Yellow after (min)')}
        className="w-40"
        digits={4}
        value={yellow}
        onChange={setYellow}
      />
      <DigitsField label={t('Red after (min)')} className="w-40" digits={4} value={red} onChange={setRed} />
      <Button type="submit" busy={isBusy()}>
        {t('Save')}
      </Button>
    </Form>
  );
}
