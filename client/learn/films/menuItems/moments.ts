import { after } from '../../kit/script';
import type { Cue } from '../../player/sceneList';

export type Now = { t: number; m: ReturnType<typeof momentsOf> };

export const momentsOf = (cue: Cue) => ({
  ...after(cue('Categories'), {
    navCatsClick: 1.3,
    catFocus: 3,
    catType: 3.3,
    catAddClick: 5.9,
    catAdded: 6.05,
  }),
  ...after(cue('Product'), {
    navProdClick: 1.2,
    addClick: 2.9,
    modalOpen: 3.05,
    nameClick: 4.3,
    nameType: 4.5,
    descClick: 6,
    descType: 6.2,
    priceClick: 8.4,
    priceType: 8.6,
    selClick: 9.8,
    optClick: 10.9,
    saveClick: 12.2,
    saved: 12.35,
  }),
});
