import { readDeviceJson, writeDeviceJson } from '../../app/device';
import type { TypedRound } from './round';

type StoredRound = TypedRound & { at: number };

/** By then the guests have been served one way or another. */
const KEPT_FOR = 60 * 60_000;

const keyOf = (tableId: string) => `tavlin_waiter_round_${tableId}`;

export function readRound(tableId: string): TypedRound | undefined {
  const round = readDeviceJson<StoredRound>(keyOf(tableId));
  return round && Date.now() - round.at < KEPT_FOR ? round : undefined;
}

export function keepRound(tableId: string, round: TypedRound): void {
  const isEmpty = round.lines.length === 0 && round.guests === 0;
  writeDeviceJson(keyOf(tableId), isEmpty ? undefined : { ...round, at: Date.now() });
}

export const forgetRound = (tableId: string): void => writeDeviceJson(keyOf(tableId), undefined);
