import './guests.css';
import { BellRing, Check } from 'lucide-react';
import { useLang } from '../../i18n/language';
import { Button } from '../../ui/Button';
import { Num } from '../../ui/Figures';
import { Icon } from '../../ui/Icon';
import { LoadFailed } from '../../ui/States';
import { minutesAgoText } from '../elapsed';
import { GuestOrderCard } from './GuestOrderCard';
import { useGuestInbox } from './useGuestInbox';

/** Nothing that a guest sends reaches the kitchen or the books until someone here decides it. */
export function SelfOrderInbox({ onAccepted }: { onAccepted: () => void }) {
  const { t } = useLang();
  const { orders, calls, failed, refresh, isBusy, accept, reject, close } = useGuestInbox(onAccepted);
  if (orders.length + calls.length === 0 && !failed) return null;
  const cards = orders.length + (calls.length > 0 ? 1 : 0);
  return (
    <section aria-label={t('From customers’ phones')} style={{ '--cards': Math.max(1, cards) }}>
      <h2 className="tv-floor-title">
        <b>{t('From customers’ phones')}</b> <Num>({orders.length + calls.length})</Num>
      </h2>
      {failed && <LoadFailed onRetry={refresh} />}
      <div className="tv-orders">
        {calls.length > 0 && (
          <div>
            {calls.map(call => (
              <div key={call.id} className="tv-guest-call">
                <Icon of={BellRing} />
                <b>{t('Table {table} is asking for a waiter', { table: call.table_name })}</b>
                <span className="me-auto text-ink-2">
                  {minutesAgoText(call.placed_at || call.created_at, t)}
                </span>
                <Button icon={Check} busy={isBusy(call.id)} onClick={() => close(call)}>
                  {t('Handled')}
                </Button>
              </div>
            ))}
          </div>
        )}
        {orders.map(order => (
          <GuestOrderCard
            key={order.id}
            order={order}
            busy={isBusy(order.id)}
            onAccept={() => accept(order)}
            onReject={() => reject(order)}
          />
        ))}
      </div>
    </section>
  );
}
