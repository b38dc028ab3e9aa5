import { mapTuple } from '../../../../shared/mapTuple';
import { common } from '../../../i18n/ar/common';
import { during, enter } from '../../kit/motion';
import { Sidebar } from '../../kit/Sidebar';
import { CENTRE, type Episode, nextEpisode, seriesKicker } from '../../kit/script';
import { Main } from '../../kit/surfaces';
import { ProductsPage } from '../cafe';
import { InventoryPage } from './InventoryPage';
import { momentsOf, type Now } from './moments';
import { RecipeModal } from './RecipeModal';

const SCROLL = 250;

/** Materials come into stock from an invoice, and a drink gets its recipe. */
export const Episode2: Episode = cue => {
  const [V, M, R, E] = mapTuple(['Overview', 'Materials', 'Recipe', 'Outro'], cue);
  const m = momentsOf(cue);
  return {
    opening: { kicker: seriesKicker('٢'), first: 'المخزون', second: 'المواد الأولية والوصفات', size: 100 },
    closing: { at: E + 1.5, ...nextEpisode('٣', 'الورديات') },
    camera: [
      [V, CENTRE, 1],
      [M - 0.2, [760, 430], 1.08],
      [M + 1, ['grp_inventory', -180, 60], 1.5],
      [M + 2.5, ['navInventory', -180, 20], 1.5],
      [M + 3.3, ['invCard'], 1.42],
      [M + 12.8, ['invCard', -20, 10], 1.48],
      [M + 14.4, ['recTable', 0, -10], 1.22],
      [R + 0.2, ['recTable', 0, -10], 1.25],
      [[R + 1, R + 1.4], ['navProducts', -180, 60], 1.5],
      [[R + 2.3, R + 2.9], ['flaskCap', 150, -40], 1.6],
      [R + 3.5, ['modal'], 1.5],
      [R + 10.5, ['modal', 0, 10], 1.52],
      [R + 11.6, ['prodTable', 0, -60], 1.25],
      [E + 0.2, ['prodTable', 0, -50], 1.28],
    ],
    cursor: [
      [
        [V + 0.4, M + 0.2],
        [1000, 700],
      ],
      [[M + 1.1, M + 1.4], ['grp_inventory', 30, 4], m.grpClick],
      [[M + 2.2, M + 2.6], ['navInventory', 20, 4], m.invClick],
      [[M + 3.5, M + 5.2], ['n1', 60, 6], m.n1Click],
      [[M + 5.4, M + 6], ['q1', 20, 6], m.q1Click],
      [[M + 6.2, M + 6.6], ['u1', 20, 6], m.u1Click],
      [[M + 7.1, M + 7.4], ['optLitre', 20, 4], m.u1Pick],
      [[M + 7.7, M + 8.3], ['c1', 20, 6], m.c1Click],
      [[M + 8.6, M + 8.9], ['addRow', 30, 4], m.addRow],
      [[M + 9.2, M + 10.4], ['n2', 60, 6], m.n2Click],
      [[M + 10.6, M + 11.1], ['q2', 20, 6], m.q2Click],
      [[M + 11.3, M + 11.9], ['c2', 20, 6], m.c2Click],
      [[M + 12.5, M + 12.9], ['recordBtn', 0, 4], m.recordClick],
      [
        [M + 14.2, R + 0.2],
        ['recTable', -300, 80],
      ],
      [[R + 1, R + 1.4], ['navProducts', 20, 4], m.prodClick],
      [[R + 2.5, R + 2.9], ['flaskCap', 0, 2], m.flaskClick],
      [[R + 3.9, R + 4.2], ['raBtn', 30, 4], m.ra1],
      [[R + 4.5, R + 4.8], ['sel1', -60, 6], m.s1Click],
      [[R + 5.4, R + 5.7], ['opt1', -60, 4], m.m1Pick],
      [[R + 5.9, R + 6.5], ['qty1', -16, 6], m.q1RClick],
      [[R + 6.9, R + 7.2], ['raBtn', 30, 4], m.ra2],
      [[R + 7.5, R + 7.8], ['sel2', -60, 6], m.s2Click],
      [[R + 8.4, R + 8.7], ['opt2', -60, 4], m.m2Pick],
      [[R + 8.9, R + 9.7], ['qty2', -16, 6], m.q2RClick],
      [[R + 10.3, R + 10.7], ['saveRecipe', 0, 4], m.saveClick],
      [R + 11.8, ['capRow', -250, 30]],
    ],
    captions: [
      { at: V + 0.4, until: M, text: `من لوحة الإدارة، فوت على «${common.Inventory}»` },
      { at: M + 0.3, until: M + 6, text: 'أول خطوة: سجّل المواد الأولية بالمخزون' },
      { at: M + 6.2, until: M + 12.5, text: 'لكل مادة: قدّيش الكمية، شو الوحدة، وقدّيش كلّفتك كلها' },
      { at: M + 12.9, until: R, text: 'والنظام بحسبلك متوسط تكلفة الوحدة لحاله' },
      { at: R + 0.3, until: R + 4.4, text: 'تاني خطوة: اربط المنتج بوصفته' },
      { at: R + 4.5, until: R + 10.3, text: 'اختار المادة، واكتب قدّيش بتاخد منها الكاسة الوحدة' },
      { at: R + 10.7, until: E + 0.8, text: 'ومع كل بيعة، المخزون بينخصم لحاله' },
    ],
    screens: t => <IngredientScreens t={t} m={m} />,
  };
};

function IngredientScreens(now: Now) {
  const { t, m } = now;
  const onStock = during(t, m.invClick, m.prodClick);
  return (
    <>
      <Sidebar
        active={onStock ? 'navInventory' : 'navProducts'}
        open={t < m.grpClick ? ['catalog'] : ['catalog', 'inventory']}
      />
      <Main scroll={onStock ? SCROLL * enter(t, m.scroll, 1) : 0}>
        {onStock ? <InventoryPage {...now} /> : <ProductsPage />}
      </Main>
      <RecipeModal {...now} />
    </>
  );
}
