import { Plus } from 'lucide-react';
import { useState } from 'react';
import type { Role } from '../../shared/access';
import type { CashierRequest } from '../../shared/cashiers';
import { useLang } from '../i18n/language';
import { Button } from '../ui/Button';
import { Form } from '../ui/Form';
import { TextField } from '../ui/TextField';
import { PinField } from './PinField';
import { RoleField } from './RoleField';

type Props = { busy: boolean; onAdd: (account: CashierRequest) => Promise<boolean> };

export function NewCashierForm({ busy, onAdd }: Props) {
  const { t } = useLang();
  const [name, setName] = useState('');
  const [pin, setPin] = useState('');
  const [role, setRole] = useState<Role>('cashier');

  async function add() {
    if (!(await onAdd({ name, pin, role }))) return;
    setName('');
    setPin('');
  }

  return (
    <Form onSave={add} aria-label={t('New account')} className="flex flex-wrap items-start gap-2 py-1">
      <TextField
        label={t('Cashier name')}
        hideLabel
        placeholder={t('Cashier name')}
        required
        maxLength={40}
        className="w-64"
        value={name}
        onChange={setName}
      />
      <PinField label={t('Login PIN')} required className="w-44" value={pin} onChange={setPin} />
      <RoleField hideLabel className="w-44" value={role} onChange={setRole} />
      <Button type="submit" kind="primary" icon={Plus} busy={busy}>
        {t('Add')}
      </Button>
    </Form>
  );
}
