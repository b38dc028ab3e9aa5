import { useSyncExternalStore } from 'react';
import { readDevice, writeDevice } from './device';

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
