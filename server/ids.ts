import { createHash, randomInt } from 'node:crypto';
import { nowMs } from './clock';

/** A new identifier: the milliseconds, then a random number, so that two in one millisecond differ. */
export function genId(): string {
  return `${nowMs()}${randomInt(1_000_000)}`;
}

/** The same for rows written by the thousand: in one millisecond a short random number would repeat itself. */
export const genRowId = (): string => `${nowMs()}${Math.random()}`;

/**
 * For a list that is saved anew: gives a row the id of the former one that is the same, and each id once. Somebody may be
 * typing what belongs to it.
 */
export function keptIds<Row extends { id: string }>(former: Row[]) {
  const left = [...former];
  return (isSame: (row: Row) => boolean): string | undefined => {
    const at = left.findIndex(isSame);
    return at < 0 ? undefined : left.splice(at, 1)[0]!.id;
  };
}

/** An identifier that follows from a text: the same text never makes two records. */
export const idFromText = (prefix: string, text: string, length = 24): string =>
  prefix + createHash('sha1').update(text).digest('hex').slice(0, length);

/** Identifiers that a caller makes, so that a repeated request can be recognised. */
const CALLER_ID = /^[A-Za-z0-9_-]{6,64}$/;

/** Lists that lie where an order's id would, as in `/api/orders/open`. An order of such a name could never be opened. */
export const ORDER_LISTS = ['open', 'top-products', 'by-ref', 'totals'];

/** As a part of a path such an id leads to another path, and nobody could reach its record. */
export const isDots = (id: string): boolean => /^\.{1,2}$/.test(id);

/** No order can go by it: `constructor` and the like stand in every record that somebody keeps by orders' ids. */
const isTakenName = (text: string): boolean => isDots(text) || ORDER_LISTS.includes(text) || text in {};

/** How the server names what an accepted guest's order becomes. */
export const GUESTS_BOOKING = 'so_';

/**
 * Names that the server gives itself: a guest's booking, and with `__` whatever belongs to another record, such as a
 * sale's debt. A caller who took one first would pass for that record.
 */
export const isServersName = (text: string): boolean =>
  text.startsWith(GUESTS_BOOKING) || text.includes('__');

/** The name of something that is booked already, which is only repeated here. */
export const isBookedId = (text: string): boolean => CALLER_ID.test(text) && !isTakenName(text);

/** Names that no caller may choose for what it books. */
export const isReservedName = (text: string): boolean => isTakenName(text) || isServersName(text);

export const isCallerId = (text: string): boolean => CALLER_ID.test(text) && !isReservedName(text);
