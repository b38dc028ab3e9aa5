import { HandCoins, Pencil, Plus, ScrollText, Trash2, Users } from 'lucide-react';
import { useState } from 'react';
import { isAccountSettled, isOwed } from '../../shared/accounts';
import type { CustomerAccount, LoyaltySummary } from '../../shared/customers';
import { sumOf } from '../../shared/money/fils';
import { balanceTone } from '../accounts/account';
import { PaymentDialog } from '../accounts/PaymentDialog';
import { StatementDialog } from '../accounts/StatementDialog';
import { api } from '../app/api';
import { notifier } from '../app/NotifyProvider';
import { useLoad } from '../app/useLoad';
import { useLang } from '../i18n/language';
import { Loaded } from '../office/Loaded';
import { useAction } from '../office/useAction';
import { useFilters, withQuery } from '../office/useFilters';
import { Button, IconButton } from '../ui/Button';
import { DataTable } from '../ui/DataTable';
import { Money } from '../ui/Figures';
import { Page, Toolbar } from '../ui/Page';
import { SearchField } from '../ui/SearchField';
import { Empty, LoadFailed } from '../ui/States';
import { StatCard, Stats } from '../ui/Stats';
import { CustomerForm } from './CustomerForm';
import { customerColumns } from './columns';
import { LoyaltyAdjustModal } from './LoyaltyAdjustModal';
import { LoyaltySettingsCard } from './LoyaltySettingsCard';

type Open =
  | { dialog: 'form'; customer?: CustomerAccount }
  | { dialog: 'payment' | 'statement' | 'points'; customer: CustomerAccount };

export function CustomersManager() {
  const { t } = useLang();
  const [{ search }, setFilters] = useFilters({ search: '' });
  const customers = useLoad<CustomerAccount[]>(withQuery('/api/customers', { search, all: 1 }), {
    as: 'staff',
    keep: true,
  });
  const loyalty = useLoad<LoyaltySummary>('/api/loyalty/summary', { as: 'staff' });
  const { run } = useAction(customers.refresh);
  const [open, setOpen] = useState<Open>();

  // Also after a cancel: a write whose answer was lost may have gone through.
  function close() {
    if (open?.dialog === 'points') loyalty.refresh();
    setOpen(undefined);
    customers.refresh();
  }

  function remove({ id, name, balance }: CustomerAccount) {
    if (!isAccountSettled(balance)) {
      return notifier().notify(
        t('Cannot delete a customer with an outstanding balance. Settle the account first.'),
        'error',
      );
    }
    const message = t('Delete "{name}" and their transaction history?', { name });
    run({
      key: `delete:${id}`,
      ask: { message, title: t('Delete customer?'), confirmText: t('Delete') },
      send: () =>
        api.delete(`/api/customers/${encodeURIComponent(id)}`, undefined, {
          as: 'staff',
          failure: t('Failed to delete'),
        }),
    });
  }

  const actions = (customer: CustomerAccount) => (
    <>
      <Button
        icon={HandCoins}
        tip={t('Receive Payment')}
        disabled={!isOwed(customer.balance)}
        onClick={() => setOpen({ dialog: 'payment', customer })}
      >
        {t('Receive')}
      </Button>
      <IconButton
        icon={ScrollText}
        label={t('Statement')}
        onClick={() => setOpen({ dialog: 'statement', customer })}
      />
      <IconButton icon={Pencil} label={t('Edit')} onClick={() => setOpen({ dialog: 'form', customer })} />
      <IconButton icon={Trash2} label={t('Delete')} className="tv-bad" onClick={() => remove(customer)} />
    </>
  );
  const adjustPoints = (customer: CustomerAccount) => setOpen({ dialog: 'points', customer });
  const columns = customerColumns(t, loyalty.data?.settings?.loyalty_enabled ? adjustPoints : undefined);
  const nothing = search ? t('Nothing found') : t('No customers yet. Add one to start selling on credit.');

  return (
    <Page
      title={t('Customers')}
      description={t(
        'Customer accounts for credit (deferred) sales. The balance is what the customer still owes; receive payments here to settle it.',
      )}
      actions={
        <Button kind="primary" icon={Plus} onClick={() => setOpen({ dialog: 'form' })}>
          {t('Add Customer')}
        </Button>
      }
    >
      {customers.data && <Debts balances={customers.data.map(({ balance }) => balance)} />}
      {loyalty.failed && (
        <LoadFailed message={t('Could not load the loyalty points.')} onRetry={loyalty.refresh} />
      )}
      {loyalty.data?.settings && (
        <LoyaltySettingsCard
          summary={loyalty.data}
          settings={loyalty.data.settings}
          onSaved={loyalty.refresh}
        />
      )}
      <Toolbar>
        <SearchField
          value={search}
          wait={250}
          onSearch={search => setFilters({ search })}
          placeholder={t('Search by name or phone...')}
        />
      </Toolbar>
      <Loaded of={customers} empty={<Empty icon={Users} title={nothing} />}>
        {rows => (
          <DataTable
            rows={rows}
            rowKey={({ id }) => id}
            rowClass={({ active }) => (active ? undefined : 'tv-faint')}
            columns={columns}
            actions={actions}
          />
        )}
      </Loaded>
      {open?.dialog === 'form' && <CustomerForm customer={open.customer} onClose={close} />}
      {open?.dialog === 'points' && <LoyaltyAdjustModal customer={open.customer} onClose={close} />}
      {open?.dialog === 'payment' && (
        <PaymentDialog kind="customer" account={open.customer} onClose={close} onDone={close} />
      )}
      {open?.dialog === 'statement' && (
        <StatementDialog kind="customer" account={open.customer} onClose={() => setOpen(undefined)} />
      )}
    </Page>
  );
}

/** What one customer has paid ahead settles no other's debt. */
function Debts({ balances }: { balances: number[] }) {
  const { t } = useLang();
  const total = sumOf(balances.map(balance => Math.max(0, balance)));
  return (
    <Stats columns={4}>
      <StatCard
        label={t('Total outstanding debt')}
        value={<Money value={total} className={balanceTone(total)} />}
      />
      <StatCard label={t('Customers with debt')} value={balances.filter(isOwed).length} />
    </Stats>
  );
}
