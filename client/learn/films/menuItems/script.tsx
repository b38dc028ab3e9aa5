import { mapTuple } from '../../../../shared/mapTuple';
import { common } from '../../../i18n/ar/common';
import { CENTRE, type Episode, nextEpisode, seriesKicker } from '../../kit/script';
import { MenuScreens } from './MenuScreens';
import { momentsOf } from './moments';

/** A category is made, and then a product in it. */
export const Episode1: Episode = cue => {
  const [V, C, P, E] = mapTuple(['Overview', 'Categories', 'Product', 'Outro'], cue);
  const m = momentsOf(cue);
  return {
    opening: { kicker: seriesKicker('١'), first: 'أساسيات المنيو', second: 'الفئات والمنتجات' },
    closing: { at: E + 1.5, ...nextEpisode('٢', 'المواد الأولية والوصفات'), size: 100 },
    camera: [
      [V, CENTRE, 1],
      [C - 0.2, [760, 430], 1.08],
      [[C + 1, C + 1.6], ['navCats', -180, 60], 1.55],
      [C + 2.7, ['catInput', -40, 40], 1.75],
      [C + 6.3, ['catInput', -80, 50], 1.75],
      [[C + 7.6, P + 0.1], ['catTable', 0, 20], 1.3],
      [[P + 1, P + 1.5], ['navProducts', -180, 80], 1.5],
      [[P + 2.5, P + 3.1], ['addProduct', 180, 90], 1.6],
      [P + 4, ['modal'], 1.45],
      [P + 12.3, ['modal', 0, 10], 1.5],
      [P + 13.6, ['prodTable', 60, 0], 1.25],
      [E + 0.2, ['prodTable', 40, 10], 1.3],
    ],
    cursor: [
      [
        [V + 0.4, C + 0.2],
        [1000, 700],
      ],
      [[C + 1.2, C + 1.5], ['navCats', 20, 4], m.navCatsClick],
      [[C + 2.8, C + 5.2], ['catInput', -30, 6], m.catFocus],
      [[C + 5.8, C + 6.4], ['catAdd', 0, 4], m.catAddClick],
      [
        [C + 7.8, P + 0.2],
        ['catNewRow', -140, 30],
      ],
      [[P + 1.1, P + 1.5], ['navProducts', 20, 4], m.navProdClick],
      [[P + 2.8, P + 3.3], ['addProduct', 10, 4], m.addClick],
      [[P + 4.2, P + 5.5], ['fName', 60, 6], m.nameClick],
      [[P + 5.9, P + 7.9], ['fDesc', -40, 6], m.descClick],
      [[P + 8.3, P + 9.2], ['fPrice', 20, 6], m.priceClick],
      [[P + 9.7, P + 10.1], ['fCat', -30, 6], m.selClick],
      [[P + 10.8, P + 11.2], ['optHot', -30, 4], m.optClick],
      [[P + 12.1, P + 12.6], ['fSave', 0, 4], m.saveClick],
      [P + 13.8, ['capRow', -200, 40]],
    ],
    captions: [
      { at: V + 0.5, until: C, text: `من لوحة الإدارة، فوت على «${common.Products}»` },
      { at: C + 0.3, until: C + 5.5, text: 'أول خطوة: اعمل الفئات' },
      { at: C + 5.6, until: P, text: 'اكتب اسم الفئة واكبس «إضافة»' },
      { at: P + 0.3, until: P + 5.8, text: 'تاني خطوة: من «الأصناف» ضيف المنتج' },
      { at: P + 6, until: P + 12.2, text: 'الاسم والوصف والسعر، وبعدين اختار الفئة' },
      { at: P + 12.5, until: E + 0.8, text: 'هيك صار المنتج جاهز، وببيّن على شاشة الكاشير' },
    ],
    screens: t => <MenuScreens t={t} m={m} />,
  };
};
