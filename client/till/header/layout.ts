import { createContext, useContext, useSyncExternalStore } from 'react';
import { readDevice, writeDevice } from '../../app/device';

const KEY = 'tavlin_exp_cashier_ui';
const CHANGED = 'tavlin-exp-ui-change';

/** The device's choice, made on its printing page; other windows of the device follow. */
export function setCompactHeader(compact: boolean): void {
  writeDevice(KEY, compact ? 'on' : 'off');
  dispatchEvent(new Event(CHANGED));
}

const isCompact = () => readDevice(KEY) !== 'off';

function onChange(listener: () => void): () => void {
  addEventListener(CHANGED, listener);
  addEventListener('storage', listener);
  return () => {
    removeEventListener(CHANGED, listener);
    removeEventListener('storage', listener);
  };
}

export const useCompactHeader = (): boolean => useSyncExternalStore(onChange, isCompact);
/** The middle of the compact header, lent to the product panel's toolbar. */
export type HeaderSlot = { slot: HTMLElement | null; setSlot: (slot: HTMLElement | null) => void };

export const HeaderSlotContext = createContext<HeaderSlot>({ slot: null, setSlot: () => undefined });
export const useHeaderSlot = (): HeaderSlot => useContext(HeaderSlotContext);
