import { createStore } from '../store';

const times = createStore(0);

/**
 * For a write whose answer got lost: it may be booked, and the page does not show it. All that the page has loaded is
 * read again, once a form that is closing has gone.
 */
export function readAllAgain(): void {
  setTimeout(() => times.set(times.get() + 1));
}

export const onReadAgain = (refresh: () => void): (() => void) => times.subscribe(refresh);
