import { Star } from 'lucide-react';
import type { CustomerAccount } from '../../shared/customers';
import { BalanceFigure } from '../accounts/BalanceFigure';
import type { Translate } from '../i18n/language';
import { Badge } from '../ui/Badge';
import { Button } from '../ui/Button';
import type { Column } from '../ui/DataTable';
import { Num } from '../ui/Figures';
import { formatAmount, formatPhone, formatQty } from '../ui/format';

/** Points have a column only where they can be adjusted, which is while the programme is on. */
export function customerColumns(
  t: Translate,
  adjustPoints?: (customer: CustomerAccount) => void,
): Column<CustomerAccount>[] {
  const points: Column<CustomerAccount> = {
    key: 'points',
    header: t('Points'),
    align: 'end',
    cell: customer => (
      <Button kind="quiet" icon={Star} tip={t('Adjust points')} onClick={() => adjustPoints?.(customer)}>
        {formatQty(customer.loyalty_points)}
      </Button>
    ),
  };
  return [
    {
      key: 'name',
      header: t('Name'),
      wide: true,
      cell: ({ name, active }) => (
        <>
          <bdi className="font-bold">{name}</bdi> {!active && <Badge>{t('Disabled')}</Badge>}
        </>
      ),
    },
    { key: 'phone', header: t('Phone'), cell: ({ phone }) => <Num>{formatPhone(phone ?? '') || '—'}</Num> },
    {
      key: 'balance',
      header: t('Balance'),
      sortBy: ({ balance }) => balance,
      align: 'end',
      cell: ({ balance }) => <BalanceFigure balance={balance} />,
    },
    ...(adjustPoints ? [points] : []),
    {
      key: 'limit',
      header: t('Credit Limit'),
      align: 'end',
      cell: ({ credit_limit }) =>
        credit_limit === null ? (
          <span className="tv-quiet">{t('Unlimited')}</span>
        ) : (
          <>
            <Num>{formatAmount(credit_limit)}</Num> <span className="tv-unit">{t('JOD')}</span>
          </>
        ),
    },
  ];
}
