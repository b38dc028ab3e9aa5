import { after } from '../../kit/script';
import type { Cue } from '../../player/sceneList';

export type Now = { t: number; m: ReturnType<typeof momentsOf> };

export const momentsOf = (cue: Cue) => ({
  ...after(cue('Overview'), { grpClick: 1.3, poNavClick: 2.3 }),
  ...after(cue('Order'), {
    ...{ newPOClick: 0.8, edOpen: 0.95, supClick: 2, supPick: 2.9 },
    ...{ q1Click: 3.6, q1Type: 3.8, pick1: 4.6, q1Qty: 5.1, c1Click: 5.9, c1Type: 6 },
    ...{ q2Click: 6.9, q2Type: 7.1, pick2: 8, q2Qty: 8.5, c2Click: 9.3, c2Type: 9.4 },
    ...{ saveRecv: 11.2, confirmRecv: 13.2, received: 13.35 },
  }),
  ...after(cue('Pay'), { supNavClick: 0.8, payClick: 3.6, fullClick: 5, payNow: 6.6, paid: 6.75 }),
});
