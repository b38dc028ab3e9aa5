import { HandCoins, Pencil, Plus, ScrollText, Trash2, Truck } from 'lucide-react';
import { useState } from 'react';
import { isAccountSettled, isOwed } from '../../shared/accounts';
import { sumOf } from '../../shared/money/fils';
import type { Supplier } from '../../shared/purchasing/suppliers';
import { balanceTone } from '../accounts/account';
import { BalanceFigure } from '../accounts/BalanceFigure';
import { PaymentDialog } from '../accounts/PaymentDialog';
import { StatementDialog } from '../accounts/StatementDialog';
import { api } from '../app/api';
import { notifier } from '../app/NotifyProvider';
import { useLoad } from '../app/useLoad';
import { type Translate, useLang } from '../i18n/language';
import { Loaded } from '../office/Loaded';
import { useAction } from '../office/useAction';
import { useFilters, withQuery } from '../office/useFilters';
import { useRights } from '../office/useRights';
import { Badge } from '../ui/Badge';
import { Button, IconButton } from '../ui/Button';
import { type Column, DataTable } from '../ui/DataTable';
import { Money, Num } from '../ui/Figures';
import { formatPhone } from '../ui/format';
import { Page, Toolbar } from '../ui/Page';
import { SearchField } from '../ui/SearchField';
import { Empty } from '../ui/States';
import { StatCard, Stats } from '../ui/Stats';
import { SupplierForm } from './SupplierForm';

type Open = { dialog: 'form'; supplier?: Supplier } | { dialog: 'payment' | 'statement'; supplier: Supplier };

export function SuppliersPage() {
  const { t } = useLang();
  const mayPay = useRights().restrictedRole !== 'inventory';
  const [{ search }, setFilters] = useFilters({ search: '' });
  const suppliers = useLoad<Supplier[]>(withQuery('/api/suppliers', { search, all: 1 }), {
    as: 'staff',
    keep: true,
  });
  const { run } = useAction(suppliers.refresh);
  const [open, setOpen] = useState<Open>();

  // Also after a cancel: a write whose answer was lost may have gone through.
  function close() {
    setOpen(undefined);
    suppliers.refresh();
  }

  function remove({ id, name, balance }: Supplier) {
    if (!isAccountSettled(balance)) {
      const reason = t('Cannot delete a supplier with an outstanding balance. Settle the account first.');
      return notifier().notify(reason, 'error');
    }
    const message = t('Delete "{name}" and their transaction history?', { name });
    run({
      key: `delete:${id}`,
      ask: { message, title: t('Delete supplier?'), confirmText: t('Delete') },
      send: () =>
        api.delete(`/api/suppliers/${id}`, undefined, { as: 'staff', failure: t('Failed to delete') }),
    });
  }

  const actions = (supplier: Supplier) => (
    <>
      {mayPay && (
        <Button
          icon={HandCoins}
          tip={t('Pay supplier')}
          disabled={!isOwed(supplier.balance)}
          onClick={() => setOpen({ dialog: 'payment', supplier })}
        >
          {t('Pay|supplier')}
        </Button>
      )}
      <IconButton
        icon={ScrollText}
        label={t('Statement')}
        onClick={() => setOpen({ dialog: 'statement', supplier })}
      />
      <IconButton icon={Pencil} label={t('Edit')} onClick={() => setOpen({ dialog: 'form', supplier })} />
      <IconButton icon={Trash2} label={t('Delete')} className="tv-bad" onClick={() => remove(supplier)} />
    </>
  );
  const nothing = search
    ? t('Nothing found')
    : t('No suppliers yet. Add one to track purchases and payables.');

  return (
    <Page
      title={t('Suppliers')}
      description={t(
        'Supplier accounts and payables. The balance is what you still owe the supplier; record payments here to settle it.',
      )}
      actions={
        <Button kind="primary" icon={Plus} onClick={() => setOpen({ dialog: 'form' })}>
          {t('Add Supplier')}
        </Button>
      }
    >
      {suppliers.data && <Payables balances={suppliers.data.map(({ balance }) => balance)} />}
      <Toolbar>
        <SearchField
          value={search}
          wait={250}
          onSearch={search => setFilters({ search })}
          placeholder={t('Search by name or phone...')}
        />
      </Toolbar>
      <Loaded of={suppliers} empty={<Empty icon={Truck} title={nothing} />}>
        {rows => <DataTable rows={rows} rowKey={({ id }) => id} columns={columnsOf(t)} actions={actions} />}
      </Loaded>
      {open?.dialog === 'form' && <SupplierForm supplier={open.supplier} onClose={close} />}
      {open?.dialog === 'payment' && (
        <PaymentDialog kind="supplier" account={open.supplier} onClose={close} onDone={close} />
      )}
      {open?.dialog === 'statement' && (
        <StatementDialog kind="supplier" account={open.supplier} onClose={() => setOpen(undefined)} />
      )}
    </Page>
  );
}

/** What one supplier holds of the shop's money pays no other. */
function Payables({ balances }: { balances: number[] }) {
  const { t } = useLang();
  const total = sumOf(balances.map(balance => Math.max(0, balance)));
  return (
    <Stats columns={4}>
      <StatCard label={t('Total payable')} value={<Money value={total} className={balanceTone(total)} />} />
      <StatCard label={t('Suppliers owed')} value={balances.filter(isOwed).length} />
    </Stats>
  );
}

const columnsOf = (t: Translate): Column<Supplier>[] => [
  {
    key: 'name',
    header: t('Name'),
    wide: true,
    cell: ({ name, active }) => (
      <>
        <bdi className={active ? 'font-bold' : 'tv-faint'}>{name}</bdi>{' '}
        {!active && <Badge>{t('Disabled')}</Badge>}
      </>
    ),
  },
  { key: 'phone', header: t('Phone'), cell: ({ phone }) => <Num>{formatPhone(phone) || '—'}</Num> },
  {
    key: 'balance',
    header: t('Balance'),
    align: 'end',
    cell: ({ balance }) => <BalanceFigure balance={balance} />,
  },
];
