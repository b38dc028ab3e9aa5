import { after } from '../../kit/script';
import type { Cue } from '../../player/sceneList';

export type Now = { t: number; m: ReturnType<typeof momentsOf> };

const rowOf = (start: number, add: number, select: number) =>
  after(start, { add, select, pick: select + 0.8, quantity: select + 1.2, type: select + 1.35 });

export const momentsOf = (cue: Cue) => ({
  ...after(cue('Prep'), {
    ...{ newClick: 0.8, formOpen: 0.95, nameType: 1.4, outClick: 3.6, outPick: 4.5, yClick: 5, yType: 5.25 },
    ...{ saveClick: 13.4, saved: 13.55 },
  }),
  rows: [rowOf(cue('Prep'), 0.95, 6), rowOf(cue('Prep'), 8, 8.5), rowOf(cue('Prep'), 10.5, 11)] as const,
  ...after(cue('Produce'), {
    produceClick: 1,
    pmOpen: 1.15,
    bSelect: 2,
    bType: 2.4,
    goClick: 7,
    produced: 7.15,
  }),
});
