import { newIdempotencyKey } from '../app/callerId';
import { readDeviceJson, writeDeviceJson } from '../app/device';
import type { CancelledLines } from './kitchen/printCancelNotice';
import type { KitchenFailure } from './kitchen/printTickets';
import type { KitchenOrder } from './kitchen/routeKitchenTickets';

/** What the kitchen is to cook of an order, or not to cook any more. */
export type KitchenPaper = { ticket: KitchenOrder } | { cancel: CancelledLines };

export type Unprinted = { id: string; at: number; paper: KitchenPaper; failure: KitchenFailure };

const KEY = 'tavlin_unprinted';
/** By then the guests have eaten or left, and whoever signs in begins another day. */
const KEPT_FOR = 6 * 60 * 60_000;

/** Paper for the kitchen that did not come out. It lies on the device, so that a reload loses no ticket. */
export function unprintedPaper(): Unprinted[] {
  const kept = readDeviceJson<Unprinted[]>(KEY) ?? [];
  return kept.filter(({ at }) => Date.now() - at < KEPT_FOR);
}

export function keepUnprinted(paper: KitchenPaper, failure: KitchenFailure): Unprinted {
  const unprinted = { id: newIdempotencyKey(), at: Date.now(), paper, failure };
  writeDeviceJson(KEY, [...unprintedPaper(), unprinted]);
  return unprinted;
}

export function forgetUnprinted(id: string): void {
  const others = unprintedPaper().filter(other => other.id !== id);
  writeDeviceJson(KEY, others.length > 0 ? others : undefined);
}
