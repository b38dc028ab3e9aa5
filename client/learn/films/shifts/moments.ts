import { after } from '../../kit/script';
import type { Cue } from '../../player/sceneList';

export type Now = { t: number; m: ReturnType<typeof momentsOf> };

export const momentsOf = (cue: Cue) => ({
  ...after(cue('Open'), { openClick: 1.6, openType: 1.9, startClick: 4.2, started: 4.35 }),
  ...after(cue('Cash'), {
    ...{ cashHover: 1.4, cashClick: 1.9, cmOpen: 2, cmAmtType: 2.7 },
    ...{ cmReasonClick: 3.8, cmReasonType: 4, cmRecord: 6, cmDone: 6.15 },
  }),
  ...after(cue('Close'), {
    closeHover: 0.8,
    closeClick: 1.3,
    csOpen: 1.4,
    csType: 4.4,
    csSubmit: 7.6,
    csDone: 7.75,
  }),
});
