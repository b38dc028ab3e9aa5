import { createStore, useStore } from '../store';

/**
 * The manager PIN that opened the back office, in the memory of this page alone. A reload starts without it,
 * and so does the next cashier.
 */
const held = createStore('');

export const holdAdminPin = (pin: string): void => held.set(pin);
export const releaseAdminPin = (): void => held.set('');
export const heldAdminPin = (): string => held.get();

/** Whether the manager PIN has opened the back office. */
export const useAdminPinHeld = (): boolean => useStore(held) !== '';
