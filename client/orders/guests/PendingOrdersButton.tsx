import './guests.css';
import { BellRing, Inbox } from 'lucide-react';
import { createPortal } from 'react-dom';
import { useNavigate } from 'react-router';
import { guestsPlaces } from '../../app/GuestsPlace';
import { useStore } from '../../app/store';
import { useLang } from '../../i18n/language';
import { Icon } from '../../ui/Icon';
import { tipProps } from '../../ui/tips';
import { useWaitingGuests } from './useWaitingGuests';

/**
 * Stands in the header of the open page while a guest's own order or a call for the waiter waits for a decision,
 * and floats where there is no header, as over the sign-in.
 */
export function PendingOrdersButton() {
  const { t } = useLang();
  const navigate = useNavigate();
  const places = useStore(guestsPlaces);
  const { orders, calls, takesOrders, silence } = useWaitingGuests();

  function review() {
    silence();
    navigate('/pending');
  }

  const what =
    orders > 0
      ? t('{n} new order(s) from customers', { n: orders })
      : t('{n} table(s) asking for a waiter', { n: calls });
  const more =
    orders > 0 && calls > 0 ? t('and {n} waiter call(s) — tap to review', { n: calls }) : t('tap to review');
  const button = orders + calls > 0 && (
    <button type="button" className="tv-guests-wait" data-print-hide onClick={review} {...tipProps(what)}>
      <Icon of={orders > 0 ? Inbox : BellRing} size="lg" />
      <span>
        <b>{what}</b> {more}
      </span>
      <b className="tv-count tv-count-warn" aria-hidden>
        {orders + calls}
      </b>
    </button>
  );

  if (places.length === 0) return button;
  // The room is kept while nobody waits, so that nothing moves when somebody does.
  return places.map((place, at) =>
    createPortal(takesOrders && <div className="tv-guests-room">{button}</div>, place, String(at)),
  );
}
