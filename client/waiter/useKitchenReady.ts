import { useEffect } from 'react';
import type { ReadyTicket } from '../../shared/kitchen';
import { formatOrderRef } from '../../shared/orders/reference';
import { builtInNames } from '../app/builtInNames';
import { notifier } from '../app/NotifyProvider';
import { playTune } from '../app/sound';
import { usePolled } from '../app/usePolled';
import { translate as t } from '../i18n/language';
import { destinationOf } from '../kitchen/destination';
import { asWaiter } from './session';

const READY_CHIME = [
  { frequency: 880, at: 0, length: 0.2, peak: 0.5 },
  { frequency: 1174.7, at: 0.18, length: 0.28, peak: 0.5 },
  { frequency: 1567.9, at: 0.36, length: 0.35, peak: 0.45 },
];

/** The cards of the last answer, also across a sign-out. What was ready when the page opened is no news. */
let known: Set<string> | undefined;

/** The food that waits to be carried out; what has just become ready is announced. */
export function useKitchenReady(): ReadyTicket[] {
  const { data } = usePolled<ReadyTicket[]>('/api/waiter/kitchen-ready', 5000, asWaiter);
  useEffect(() => {
    if (!data) return;
    const fresh = data.filter(({ id }) => known && !known.has(id));
    known = new Set(data.map(({ id }) => id));
    if (fresh.length > 0) announce(fresh);
  }, [data]);
  return data ?? [];
}

function announce(cards: ReadyTicket[]): void {
  playTune(READY_CHIME);
  navigator.vibrate?.([250, 120, 250]);
  for (const card of cards) {
    const { table_name, order_id, station } = card;
    const where = table_name
      ? destinationOf(card)
      : t('Order #{ref}', { ref: formatOrderRef(null, order_id) });
    notifier().notify(
      t('{where} is ready to serve.', { where }),
      'success',
      builtInNames(station, t) || t('Kitchen'),
    );
  }
}
