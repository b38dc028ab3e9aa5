import { parseJsonArray } from '../../shared/json';
import { readDevice, writeDevice } from '../app/device/device';

const KEY = 'tavlin.learnProgress';
const watched = () => parseJsonArray<unknown>(readDevice(KEY));

/** The episodes that were opened on this device. */
export const learnProgress = {
  isDone: (id: string): boolean => watched().includes(id),
  markDone: (id: string): void => writeDevice(KEY, JSON.stringify([...new Set([...watched(), id])])),
};
