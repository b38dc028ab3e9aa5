import { afterFrame } from '../../app/afterFrame';
import { createStore } from '../../app/store';
import type { Cart } from './cart';

export type ShownCart = ReturnType<typeof lineFirst>;

/**
 * The cart as the screen hears of it. Who rings something up waits for its line: the lines are told at once, and
 * the total, the count and the buttons a frame later. Every other change is told to all at once.
 */
export function lineFirst(cart: Cart) {
  const told = createStore(cart.view());
  const tell = () => told.set(cart.view());
  cart.subscribe(() => (cart.view().itemCount > told.get().itemCount ? afterFrame(tell) : tell()));
  return { ...cart, subscribe: told.subscribe, subscribeToLines: cart.subscribe };
}
