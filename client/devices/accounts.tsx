import { KeyRound, Trash2 } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import type { DoneReply } from '../../shared/replies';
import { api } from '../app/api';
import { useLoad } from '../app/useLoad';
import { useLang } from '../i18n/language';
import { replaceRecord } from '../office/records';
import { useAction } from '../office/useAction';
import { Badge } from '../ui/Badge';
import { Button, IconButton } from '../ui/Button';
import { Form } from '../ui/Form';
import { TextField, type TextFieldProps } from '../ui/TextField';
import { digitsOf } from '../ui/typed';
import { asManager } from './access';

type Account = { id: string; name: string; active: boolean };
type NewAccount = { name: string; pin: string };
type Change<Request> = Partial<Request & { active: boolean }>;

export const isDevicePin = (pin: string) => /^\d{4,8}$/.test(pin);

/** Waiters and kitchen screens are kept alike: a name, a PIN, on or off. */
export function useAccounts<Row extends Account, Request extends NewAccount>(path: string) {
  const list = useLoad<Row[]>(path, { as: 'staff' });
  const { run, isBusy } = useAction(list.refresh);
  const [pinFormOf, openPinForm] = useState<string>();
  return {
    list,
    isBusy,
    pinFormOf,
    openPinForm,
    add: async (body: Request, done: string) =>
      (await run({ key: 'add', send: () => api.post<Row, Request>(path, body, asManager()), done }))?.ok,
    change: (id: string, body: Change<Request>) =>
      run({ key: id, send: () => api.put<Row, Change<Request>>(`${path}/${id}`, body, asManager()) }),
    /** For what is stored in one piece: `bodyFrom` gets the account as it stands. */
    edit: (id: string, bodyFrom: (now: Row) => Change<Request>) =>
      run({
        key: id,
        send: () => replaceRecord<Row, Row, Change<Request>>({ list: path, id }, bodyFrom, asManager()),
      }),
    remove: (id: string, message: string, confirmText: string) =>
      run({
        key: id,
        ask: { message, confirmText },
        send: () => api.delete<DoneReply>(`${path}/${id}`, undefined, asManager()),
      }),
  };
}

type RowProps = {
  account: Account;
  accounts: Omit<ReturnType<typeof useAccounts<Account, NewAccount>>, 'list' | 'add' | 'edit'>;
  deleteQuestion: string;
  /** The chips of what it may do or see. */
  children: ReactNode;
};

export function AccountRow({ account: { id, name, active }, accounts, deleteQuestion, children }: RowProps) {
  const { t } = useLang();
  const open = accounts.pinFormOf === id;

  async function savePin(pin: string) {
    await accounts.change(id, { pin });
    accounts.openPinForm(undefined);
  }

  return (
    <fieldset aria-label={name} className="grid min-w-0 gap-2 border-line border-b pb-4">
      <div className="flex flex-wrap items-center gap-2">
        <b className={active ? 'text-lg' : 'text-ink-3 text-lg'}>
          <bdi>{name}</bdi>
        </b>
        {!active && <Badge>{t('Disabled')}</Badge>}
        <Button
          kind="quiet"
          icon={KeyRound}
          className="ms-auto"
          aria-expanded={open}
          onClick={() => accounts.openPinForm(open ? undefined : id)}
        >
          {t('Change PIN')}
        </Button>
        <Button kind="quiet" onClick={() => accounts.change(id, { active: !active })}>
          {active ? t('Disable') : t('Enable')}
        </Button>
        <IconButton
          icon={Trash2}
          label={t('Delete')}
          onClick={() => accounts.remove(id, deleteQuestion, t('Delete'))}
        />
      </div>
      {open && <NewPinForm busy={accounts.isBusy(id)} onSave={savePin} />}
      <div className="flex flex-wrap items-center gap-2">{children}</div>
    </fieldset>
  );
}

function NewPinForm({ busy, onSave }: { busy: boolean; onSave: (pin: string) => void }) {
  const { t } = useLang();
  const [pin, setPin] = useState('');
  return (
    <Form onSave={() => isDevicePin(pin) && onSave(pin)} className="flex gap-2">
      <DevicePinField label={t('New PIN')} value={pin} onChange={setPin} input={{ autoFocus: true }} />
      <Button type="submit" busy={busy} disabled={!isDevicePin(pin)}>
        {t('Save')}
      </Button>
    </Form>
  );
}

export function DevicePinField({ onChange, input, ...field }: TextFieldProps) {
  return (
    <TextField
      {...field}
      hideLabel
      placeholder={field.label}
      kind="code"
      className="w-40"
      input={{ inputMode: 'numeric', ...input }}
      onChange={text => onChange(digitsOf(text, 8))}
    />
  );
}
