import { createStore, useStore } from '../store';

/**
 * The manager PIN that opened the back office, in the memory of this page alone. It ends with the visit: whoever stands at
 * the till afterwards is a cashier.
 */
const held = createStore('');
let isInOffice = false;

/** While the back office is on the page. Answers how to end the visit. */
export function visitOffice(): () => void {
  isInOffice = true;
  return () => {
    isInOffice = false;
    held.set('');
  };
}

/** A PIN that the server accepts only after its manager has left opens nothing. */
export const holdAdminPin = (pin: string): void => held.set(isInOffice ? pin : '');
export const releaseAdminPin = (): void => held.set('');
export const heldAdminPin = (): string => held.get();

/** Whether the manager PIN has opened the back office. */
export const useAdminPinHeld = (): boolean => useStore(held) !== '';
