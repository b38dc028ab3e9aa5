import { dirname } from 'node:path';

/** The folder that holds the engine's own, as source and as built. */
export const APP_ROOT = dirname(import.meta.dirname);
