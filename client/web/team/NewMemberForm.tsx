import { UserPlus } from 'lucide-react';
import { useState } from 'react';
import { type NewMemberRequest, SHORTEST_PASSWORD } from '../../../shared/web/members';
import { useLang } from '../../i18n/language';
import { Button } from '../../ui/Button';
import { Form } from '../../ui/Form';
import { PasswordField } from '../../ui/PasswordField';
import { SelectField } from '../../ui/SelectField';
import { TextField } from '../../ui/TextField';
import { roleOptions } from './roles';

type Props = {
  roles: readonly string[];
  busy: boolean;
  onCreate: (member: NewMemberRequest) => Promise<boolean>;
};

const EMAIL = /^[\w.!#$%&'*+/=?^`{|}~-]+@[a-z\d-]+(\.[a-z\d-]+)*$/i;

export function NewMemberForm({ roles, busy, onCreate }: Props) {
  const { t } = useLang();
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const [chosen, setChosen] = useState('viewer');
  const role = roles.includes(chosen) ? chosen : roles[0];

  async function create() {
    if (!(await onCreate({ email, password, role }))) return;
    setEmail('');
    setPassword('');
  }

  return (
    <Form onSave={create} className="flex flex-wrap items-start gap-3">
      <TextField
        className="flex-[2_1_14rem]"
        kind="email"
        label={t('Email')}
        hideLabel
        placeholder={t('Email')}
        required
        problem={email.trim() && !EMAIL.test(email.trim()) ? t('Enter a valid email address.') : null}
        value={email}
        onChange={setEmail}
      />
      <PasswordField
        className="flex-[2_1_14rem]"
        label={t('Password (8+ characters)')}
        hideLabel
        placeholder={t('Password (8+ characters)')}
        required
        problem={
          password && password.length < SHORTEST_PASSWORD
            ? t('The password needs at least 8 characters.')
            : null
        }
        input={{ autoComplete: 'new-password' }}
        value={password}
        onChange={setPassword}
      />
      <SelectField
        className="flex-[1_1_10rem]"
        label={t('Role')}
        hideLabel
        options={roleOptions(roles, t)}
        value={role}
        onChange={setChosen}
      />
      <Button type="submit" kind="primary" icon={UserPlus} busy={busy}>
        {t('Create account')}
      </Button>
    </Form>
  );
}
