import { Ban } from 'lucide-react';
import { useState } from 'react';
import type { LoggedOrder } from '../../../shared/orders/log';
import { useLang } from '../../i18n/language';
import { BulkBar } from '../../ui/BulkBar';
import { Button } from '../../ui/Button';
import { Page } from '../../ui/Page';
import { Corrections } from './Corrections';
import { FilterBar } from './FilterBar';
import { firstFilters, type HistoryFilters, pathOfDay } from './filters';
import { OrderDialog } from './OrderDialog';
import { OrderCount, OrderList } from './OrderList';
import { Outputs } from './Outputs';
import { TotalCards } from './TotalCards';
import { useBulkVoid } from './useBulkVoid';
import { useListedOrders } from './useListedOrders';

export function OrdersHistory() {
  const { t } = useLang();
  const [filters, setFilters] = useState(firstFilters);
  const listed = useListedOrders(filters, false);
  const [selected, setSelected] = useState(new Set<string>());
  const [opened, setOpened] = useState<LoggedOrder>();
  const clearSelection = () => setSelected(new Set());
  const close = () => setOpened(undefined);

  function reload() {
    clearSelection();
    return listed.refresh();
  }
  const bulk = useBulkVoid(selected, reload);

  function changeFilters(change: Partial<HistoryFilters>) {
    if (pathOfDay({ ...filters, ...change }, false) !== pathOfDay(filters, false)) clearSelection();
    setFilters(latest => ({ ...latest, ...change }));
  }

  const order = listed.orders.data?.find(({ id }) => id === opened?.id) ?? opened;
  return (
    <Page
      title={t('Orders History')}
      description={t('Browse and reprint past transactions.')}
      actions={
        <>
          <OrderCount totals={listed.totals.data} withMoney />
          <Outputs listed={listed} filters={filters} />
        </>
      }
    >
      <FilterBar filters={filters} onChange={changeFilters} readOnly={false} />
      {!listed.orders.failed && <TotalCards of={listed.totals} />}
      <BulkBar count={selected.size} onClear={clearSelection}>
        <Button kind="danger" icon={Ban} busy={bulk.busy} onClick={bulk.voidSelected}>
          {bulk.busy ? t('Voiding…') : t('Void selected')}
        </Button>
      </BulkBar>
      <OrderList listed={listed} onOpen={setOpened} selected={selected} onSelect={setSelected} />
      {order && (
        <OrderDialog order={order} onClose={close}>
          <Corrections order={order} reload={reload} onChanged={setOpened} onDone={close} />
        </OrderDialog>
      )}
    </Page>
  );
}
