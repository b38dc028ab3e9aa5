import { readDeviceJson, writeDeviceJson } from '../../app/device';
import type { WaiterRoundLine } from './round';

/** A round on its way: all it takes to send the very same request again. */
export type SentRound = {
  callerId: string;
  orderId?: string;
  lines: WaiterRoundLine[];
  guests: number;
  at: number;
};

/** By then the guests have been served one way or another. */
const KEPT_FOR = 60 * 60_000;

const keyOf = (tableId: string) => `tavlin_waiter_unanswered_${tableId}`;

/** Kept on the device: a waiter who leaves the table, or reloads, would otherwise type the round a second time. */
export const keepUnanswered = (tableId: string, round?: SentRound) => writeDeviceJson(keyOf(tableId), round);

export function unansweredRound(tableId: string): SentRound | undefined {
  const round = readDeviceJson<SentRound>(keyOf(tableId));
  return round && Date.now() - round.at < KEPT_FOR ? round : undefined;
}
