import { nowMs } from './clock';

/** What a screen can be told has changed. An event carries no data: whoever hears it asks again. */
const TOPICS = ['orders', 'tables', 'kds', 'kitchen', 'print-jobs', 'self-orders', 'alerts'] as const;

type Topic = (typeof TOPICS)[number];
type BusEvent = { topic: Topic; branch: string; id: string; at: number };
type Subscriber = (event: BusEvent) => void;
type Detail = { branch?: string | number | null; id?: string | number | null };
type BusinessId = string | number | null | undefined;

const subscribers = new Map<string, Set<Subscriber>>();
const keyOf = (business: BusinessId) => `t:${business}`;
const textOf = (value: unknown) => (typeof value === 'object' ? '' : String(value ?? ''));

/** Tells the screens of one business that something changed. Never fails its caller. */
export function publish(business: BusinessId, topic: Topic, detail?: Detail | null): void {
  if (business === undefined || business === null || business === '' || !TOPICS.includes(topic)) return;
  const event: BusEvent = {
    topic,
    branch: textOf(detail?.branch),
    id: textOf(detail?.id).slice(0, 64),
    at: nowMs(),
  };
  for (const tell of subscribers.get(keyOf(business)) ?? []) {
    try {
      tell(event);
    } catch {
      // One screen's trouble is no reason to keep the news from the others, or to fail a sale.
    }
  }
}

/** Returns the function that ends the subscription. */
export function subscribe(business: BusinessId, subscriber: Subscriber): () => void {
  const key = keyOf(business);
  const listeners = subscribers.get(key) ?? new Set();
  subscribers.set(key, listeners.add(subscriber));
  return () => {
    listeners.delete(subscriber);
    if (listeners.size === 0 && subscribers.get(key) === listeners) subscribers.delete(key);
  };
}

export function subscriberCount(): number {
  return [...subscribers.values()].reduce((count, listeners) => count + listeners.size, 0);
}
