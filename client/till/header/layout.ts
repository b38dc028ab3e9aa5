import { createStore } from '../../app/store';

/** The middle of the compact header, lent to the product panel's toolbar. */
export const headerSlot = createStore<HTMLElement | null>(null);
