import { HALF_FILS } from '../../../../shared/money/fils';
import type { TileTone } from '../../parts/StatTiles';

type Partly<T> = T extends unknown[] ? T : T extends object ? { [Key in keyof T]?: Partly<T[Key]> } : T;

/** The cloud may be older or newer than this page: what its answer lacks is drawn as empty, or as 0. */
export type Answer<Report> = { answer: Partly<Report> };

export const toneOfSigned = (figure = 0): TileTone | false =>
  figure < -HALF_FILS ? 'bad' : figure > HALF_FILS && 'good';

export const badIfAny = (count = 0): TileTone | false => count > 0 && 'bad';
