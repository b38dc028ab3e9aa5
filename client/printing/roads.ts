import { browserRoad } from './browserRoad';
import type { PrintRoad } from './road';

/** Chosen anew for each print. Every other way to print joins here. */
export const printRoad = (): PrintRoad => browserRoad;
