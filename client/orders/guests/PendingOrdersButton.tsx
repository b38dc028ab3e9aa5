import './guests.css';
import { BellRing, Inbox } from 'lucide-react';
import { useNavigate } from 'react-router';
import { useLang } from '../../i18n/language';
import { Icon } from '../../ui/Icon';
import { useWaitingGuests } from './useWaitingGuests';

/** Floats over every page while a guest's own order or a call for the waiter waits for a decision. */
export function PendingOrdersButton() {
  const { t } = useLang();
  const navigate = useNavigate();
  const { orders, calls, silence } = useWaitingGuests();
  if (orders + calls === 0) return null;

  function review() {
    silence();
    navigate('/pending');
  }

  return (
    <button type="button" className="tv-guests-wait" data-print-hide onClick={review}>
      <Icon of={orders > 0 ? Inbox : BellRing} size="lg" />
      <span>
        <b>
          {orders > 0
            ? t('{n} new order(s) from customers', { n: orders })
            : t('{n} table(s) asking for a waiter', { n: calls })}
        </b>{' '}
        {orders > 0 && calls > 0
          ? t('and {n} waiter call(s) — tap to review', { n: calls })
          : t('tap to review')}
      </span>
    </button>
  );
}
