import { createContext, use } from 'react';

/** The middle of the compact header, lent to the product panel's toolbar. */
type HeaderSlot = { slot: HTMLElement | null; setSlot: (slot: HTMLElement | null) => void };

export const HeaderSlotContext = createContext<HeaderSlot>({ slot: null, setSlot: () => undefined });
export const useHeaderSlot = (): HeaderSlot => use(HeaderSlotContext);
