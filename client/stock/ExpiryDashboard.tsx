import { CalendarCheck, PackageMinus, X } from 'lucide-react';
import { useState } from 'react';
import type { DoneReply } from '../../shared/replies';
import { EXPIRY_SOON_DAYS, type ExpiryBatch } from '../../shared/stock/losses';
import { api } from '../app/api';
import { useLoad } from '../app/reading/useLoad';
import { useBusinessType } from '../app/shop/useBusinessType';
import { phrase, useLang } from '../i18n/language';
import { Loaded } from '../office/Loaded';
import { useAction } from '../office/useAction';
import { RowLocation } from '../office/web/RowLocation';
import { useLocationOfRow } from '../office/web/useLocations';
import { Button, IconButton } from '../ui/Button';
import { type Column, DataTable } from '../ui/DataTable';
import { Num } from '../ui/Figures';
import { formatQty } from '../ui/format';
import { Page } from '../ui/Page';
import { Empty } from '../ui/States';
import { Tabs } from '../ui/Tabs';
import { WriteOffDialog } from './WriteOffDialog';

const EXPIRY_WARN_DAYS = 7;

const TABS = [
  {
    value: 'soon',
    label: phrase('Expiring soon'),
    lists: (batch: ExpiryBatch) => batch.days_left <= EXPIRY_SOON_DAYS,
  },
  { value: 'expired', label: phrase('Expired'), lists: (batch: ExpiryBatch) => batch.expired },
  { value: 'all', label: phrase('All batches'), lists: () => true },
];

export function ExpiryDashboard() {
  const { t } = useLang();
  const batches = useLoad<ExpiryBatch[]>('/api/products/expiring', { as: 'staff' });
  const { businessType } = useBusinessType();
  const { run, isBusy } = useAction(batches.refresh);
  const locationOf = useLocationOfRow();
  const [tab, setTab] = useState('soon');
  const [writingOff, setWritingOff] = useState<ExpiryBatch>();

  const tabs = TABS.map(({ value, label, lists }) => ({
    value,
    label: t(label),
    count: batches.data?.filter(lists).length,
  }));

  const remove = ({ id, product_name, quantity, expiry_date }: ExpiryBatch) =>
    run({
      key: id,
      ask: {
        title: t('Remove this batch?'),
        about: [product_name, formatQty(quantity), expiry_date],
        message: t('Only the expiry tracking is removed. Stock is unchanged.'),
        confirmText: t('Remove'),
      },
      send: () =>
        api.delete<DoneReply>(`/api/batches/${encodeURIComponent(id)}`, undefined, {
          as: 'staff',
          failure: t('Failed to remove the batch.'),
        }),
      done: t('Batch removed (stock unchanged).'),
    });

  const columns: Column<ExpiryBatch>[] = [
    {
      key: 'product',
      header: t('Product'),
      wide: true,
      cell: ({ product_name, note, branch_id }) => (
        <div className="tv-cell">
          <span>
            <b>
              <bdi>{product_name}</bdi>
            </b>
            <RowLocation name={locationOf({ branch_id })} />
            {note && (
              <small>
                <bdi>{note}</bdi>
              </small>
            )}
          </span>
        </div>
      ),
    },
    { key: 'quantity', header: t('Quantity'), figure: batch => formatQty(batch.quantity) },
    {
      key: 'date',
      header: t('Expiry date'),
      className: 'whitespace-nowrap',
      cell: batch => <Num>{batch.expiry_date}</Num>,
    },
    {
      key: 'days',
      header: t('Days left'),
      className: 'whitespace-nowrap',
      cell: batch => <DaysLeft days={batch.days_left} />,
    },
  ];

  return (
    <Page
      title={t('Expiry Tracking')}
      description={t(
        'Batches recorded at delivery, soonest to expire first. Write off spoiled stock or remove a mistaken entry.',
      )}
    >
      <Tabs label={t('Expiry Tracking')} tabs={tabs} value={tab} onChange={setTab}>
        <Loaded of={batches}>
          {rows => (
            <DataTable
              rows={rows.filter(TABS.find(({ value }) => value === tab)!.lists)}
              columns={columns}
              rowKey={batch => batch.id}
              empty={
                <Empty
                  icon={CalendarCheck}
                  title={tab === 'expired' ? t('Nothing expired. ') : t('No batches in this window.')}
                  hint={
                    rows.length > 0
                      ? undefined
                      : businessType === 'supermarket'
                        ? t('An expiry date is entered with “Restock” on the products page.')
                        : t(
                            'Expiry dates are kept for the goods that a supermarket restocks, not for other shops.',
                          )
                  }
                />
              }
              actions={batch => (
                <>
                  <Button
                    kind="danger"
                    icon={PackageMinus}
                    tip={t('Remove from stock and close this batch')}
                    disabled={isBusy(batch.id)}
                    onClick={() => setWritingOff(batch)}
                  >
                    {t('Write off')}
                  </Button>
                  <IconButton
                    icon={X}
                    label={t('Remove tracking only (stock unchanged)')}
                    busy={isBusy(batch.id)}
                    onClick={() => remove(batch)}
                  />
                </>
              )}
            />
          )}
        </Loaded>
      </Tabs>
      {writingOff && (
        <WriteOffDialog
          batch={writingOff}
          onDone={batches.refresh}
          onClose={() => setWritingOff(undefined)}
        />
      )}
    </Page>
  );
}

function DaysLeft({ days }: { days: number }) {
  const { t } = useLang();
  if (days < 0) return <b className="tv-bad">{t('Expired {n}d ago', { n: -days })}</b>;
  return (
    <span className={days <= EXPIRY_WARN_DAYS ? 'tv-warn tv-strong' : undefined}>
      {t('{n} days', { n: days })}
    </span>
  );
}
