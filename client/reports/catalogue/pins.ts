import { useMemo, useSyncExternalStore } from 'react';
import { parseJsonArray } from '../../../shared/json';
import { onEvents, readDevice, writeDevice } from '../../app/device/device';

const KEY = 'tavlin.reportPins';
const CHANGED = 'tavlin:report-pins';
const MOST_PINS = 6;

/** The ids of this device's pinned reports, oldest first. */
export const readReportPins = (): string[] => pinsIn(readDevice(KEY));

const pinsIn = (stored: string | null): string[] =>
  parseJsonArray<unknown>(stored).filter(id => typeof id === 'string');

function writeReportPins(pins: string[]): void {
  writeDevice(KEY, JSON.stringify(pins));
  dispatchEvent(new Event(CHANGED));
}

/** From what is stored now, so that two windows never undo each other's pins. One too many drops the oldest. */
export function toggleReportPin(id: string): void {
  const pins = readReportPins();
  writeReportPins(pins.includes(id) ? pins.filter(pin => pin !== id) : [...pins, id].slice(-MOST_PINS));
}

const onChange = onEvents(CHANGED, 'storage');

export function useReportPins() {
  const stored = useSyncExternalStore(onChange, () => readDevice(KEY));
  const pins = useMemo(() => pinsIn(stored), [stored]);
  return { pins, toggle: toggleReportPin, isPinned: (id: string) => pins.includes(id) };
}
