import { createStore } from '../../app/store';

/** The till shows no menu, but what is scanned. */
export const inBarcodeMode = createStore(false);
