import { useSyncExternalStore } from 'react';
import { onEvents, readDevice, writeDevice } from './device';

const KEY = 'tavlin_exp_cashier_ui';
const CHANGED = 'tavlin-exp-ui-change';

/** The device's choice, made on its printing page; other windows of the device follow. */
export function setCompactHeader(compact: boolean): void {
  writeDevice(KEY, compact ? 'on' : 'off');
  dispatchEvent(new Event(CHANGED));
}

const isCompact = () => readDevice(KEY) !== 'off';
const onChange = onEvents(CHANGED, 'storage');

export const useCompactHeader = (): boolean => useSyncExternalStore(onChange, isCompact);
