import { createContext, use } from 'react';
import { hasPage } from '../app/pages/addresses';

/** Given by the back office's frame, which knows its guards. */
export const MayOpen = createContext(hasPage);

/** Whether a link to an address would open for the person before the screen. */
export const useMayOpen = () => use(MayOpen);
