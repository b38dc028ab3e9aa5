import { HandCoins, Landmark, Plus, ScrollText } from 'lucide-react';
import { useState } from 'react';
import { isOwed } from '../../../shared/accounts';
import type {
  SettlementAccount,
  SettlementAccountAdded,
  SettlementAccountRequest,
} from '../../../shared/money/settlementAccounts';
import { balanceTone } from '../../accounts/account';
import { PaymentDialog } from '../../accounts/PaymentDialog';
import { api } from '../../app/api';
import { builtInName } from '../../app/builtInNames';
import { useLang } from '../../i18n/language';
import { useAction } from '../../office/useAction';
import { Badge } from '../../ui/Badge';
import { Button, IconButton } from '../../ui/Button';
import { Money } from '../../ui/Figures';
import { Form } from '../../ui/Form';
import { Panel } from '../../ui/Page';
import { SelectField } from '../../ui/SelectField';
import { TextField } from '../../ui/TextField';
import { SettlementStatementDialog } from './SettlementStatementDialog';

type Props = { accounts: SettlementAccount[]; reload: () => unknown };

export function SettlementAccounts({ accounts, reload }: Props) {
  const { t } = useLang();
  const [open, setOpen] = useState<{ dialog: 'payment' | 'statement'; account: SettlementAccount }>();
  const close = () => setOpen(undefined);
  return (
    <Panel
      title={t('Settlement accounts')}
      icon={Landmark}
      note={t('— where each channel books its sales (cash drawer or a receivable)')}
    >
      {accounts.length === 0 && <p className="tv-quiet">{t('No accounts yet.')}</p>}
      <ul>
        {accounts.map(account => (
          <li
            key={account.id}
            className="flex min-h-12 flex-wrap items-center gap-3 border-line border-b py-1"
          >
            <b>
              <bdi>{builtInName(account.name, t)}</bdi>
            </b>
            {account.type === 'receivable' ? (
              <>
                <Badge tone="warn">{t('receivable')}</Badge>
                <span className="ms-auto">
                  {t('Balance')}:{' '}
                  <Money value={account.balance} className={`font-bold ${balanceTone(account.balance)}`} />
                </span>
                <Button
                  icon={HandCoins}
                  tip={t('Receive Payment')}
                  disabled={!isOwed(account.balance)}
                  onClick={() => setOpen({ dialog: 'payment', account })}
                >
                  {t('Receive')}
                </Button>
                <IconButton
                  icon={ScrollText}
                  label={t('Statement')}
                  onClick={() => setOpen({ dialog: 'statement', account })}
                />
              </>
            ) : (
              <Badge>{t('cash')}</Badge>
            )}
          </li>
        ))}
      </ul>
      <NewAccount reload={reload} />
      {open?.dialog === 'payment' && (
        <PaymentDialog
          kind="settlement-account"
          account={open.account}
          onClose={close}
          onDone={() => {
            close();
            reload();
          }}
        />
      )}
      {open?.dialog === 'statement' && <SettlementStatementDialog account={open.account} onClose={close} />}
    </Panel>
  );
}

function NewAccount({ reload }: Pick<Props, 'reload'>) {
  const { t } = useLang();
  const { run, isBusy } = useAction(reload);
  const [name, setName] = useState('');
  const [type, setType] = useState<SettlementAccountRequest['type']>('receivable');
  async function add() {
    const body = { name: name.trim(), type };
    const reply = await run({
      key: 'add',
      send: () =>
        api.post<SettlementAccountAdded, SettlementAccountRequest>('/api/settlement-accounts', body, {
          as: 'staff',
          failure: t('Failed to add account'),
        }),
    });
    if (reply?.ok) setName('');
  }
  return (
    <Form onSave={add} className="flex flex-wrap items-start gap-2">
      <TextField
        label={t('New account')}
        hideLabel
        required
        className="w-64"
        placeholder={t('e.g. Talabat Receivable')}
        value={name}
        onChange={setName}
      />
      <SelectField
        label={t('Type')}
        hideLabel
        className="w-40"
        value={type}
        onChange={setType}
        options={[
          { value: 'receivable', label: t('Receivable') },
          { value: 'cash_drawer', label: t('Cash drawer') },
        ]}
      />
      <Button type="submit" icon={Plus} busy={isBusy()}>
        {t('Add account')}
      </Button>
    </Form>
  );
}
