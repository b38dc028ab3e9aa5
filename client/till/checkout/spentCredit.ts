import { createStore } from '../../app/store';

/** A sale whose cart was emptied is booked all the same, and has taken this much of the credit made at that time. */
export const spentCredit = createStore<{ createdAt: number; amount: number } | null>(null);
