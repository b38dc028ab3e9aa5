import { after } from '../../kit/script';
import type { Cue } from '../../player/sceneList';

export type Now = { t: number; m: ReturnType<typeof momentsOf> };

export const momentsOf = (cue: Cue) => ({
  ...after(cue('Materials'), {
    ...{ grpClick: 1.2, invClick: 2.3 },
    ...{
      n1Click: 3.6,
      n1Type: 3.8,
      q1Click: 5.5,
      q1Type: 5.7,
      u1Click: 6.3,
      u1Pick: 7.2,
      c1Click: 7.8,
      c1Type: 8,
    },
    ...{ addRow: 8.7, n2Click: 9.3, n2Type: 9.5, q2Click: 10.7, q2Type: 10.9, c2Click: 11.4, c2Type: 11.6 },
    ...{ recordClick: 12.6, recorded: 12.75, scroll: 13 },
  }),
  ...after(cue('Recipe'), {
    ...{ prodClick: 1.1, flaskClick: 2.6, modalOpen: 2.75 },
    ...{ ra1: 4, s1Click: 4.6, m1Pick: 5.5, q1RClick: 6, q1RType: 6.2 },
    ...{ ra2: 7, s2Click: 7.6, m2Pick: 8.5, q2RClick: 9, q2RType: 9.2 },
    ...{ saveClick: 10.4, saved: 10.55 },
  }),
});
