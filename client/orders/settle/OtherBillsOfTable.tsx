import type { Bill } from '../../../shared/orders/bill';
import type { OpenOrder } from '../../../shared/orders/board';
import { formatOrderRef } from '../../../shared/orders/reference';
import { useValueWhenIdle } from '../../app/hands/useValueWhenIdle';
import { useLoad } from '../../app/reading/useLoad';
import { isWebEdition } from '../../app/webAccount/webSession';
import { t } from '../../i18n/language';
import { formatMoney, ltr } from '../../ui/format';
import { Note } from '../../ui/States';

type Props = { order: Pick<Bill, 'id' | 'table_id' | 'table_name'> };

/**
 * Bills that another till has opened at this table. A till that works on its own shows the table as free, because it
 * knows only its own bills. In the cloud its bill then has the table's name, but not its place.
 */
export function OtherBillsOfTable({ order: { id, table_id, table_name } }: Props) {
  const { data } = useLoad<OpenOrder[]>(isWebEdition() && table_name ? '/api/orders/open' : null);
  const open = useValueWhenIdle(data);
  const others = (open ?? []).filter(
    other =>
      other.id !== id &&
      other.table_name === table_name &&
      (other.is_open_ticket || (!table_id && other.table_id && other.payment_status === 'unpaid')),
  );
  if (!table_name || others.length === 0) return null;
  const bills = others.map(
    ({ id, order_seq, total }) => `${ltr(`#${formatOrderRef(order_seq, id)}`)} (${formatMoney(total)})`,
  );
  return (
    <Note tone="warn">
      {t('Another till has opened a bill at this table, too: {bills}. Ask the guests whether it is theirs.', {
        bills: bills.join('، '),
      })}
    </Note>
  );
}
