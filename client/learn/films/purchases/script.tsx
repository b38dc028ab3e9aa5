import { mapTuple } from '../../../../shared/mapTuple';
import { during } from '../../kit/motion';
import { Sidebar } from '../../kit/Sidebar';
import { CENTRE, type Episode, nextEpisode, seriesKicker } from '../../kit/script';
import { Main } from '../../kit/surfaces';
import { BEANS, MILK } from '../cafe';
import { momentsOf, type Now } from './moments';
import { POEditor, POPage, ReceiveDialog } from './orders';
import { PayModal, SuppliersPage } from './suppliers';

/** An order is written and received on credit, and its supplier is paid. */
export const Episode4: Episode = cue => {
  const [V, O, P, E] = mapTuple(['Overview', 'Order', 'Pay', 'Outro'], cue);
  const m = momentsOf(cue);
  return {
    opening: { kicker: seriesKicker('٤'), first: 'المشتريات', second: 'أوامر الشراء والموردون', size: 100 },
    closing: { at: E + 1.2, ...nextEpisode('٥', 'التصنيع والتحضيرات'), size: 100 },
    camera: [
      [V, CENTRE, 1],
      [V + 0.9, [760, 430], 1.08],
      [[V + 2, V + 2.6], ['navPO', -180, 20], 1.5],
      [[O + 0.2, O + 1], ['newPO', 200, 80], 1.55],
      [O + 1.8, ['poEditor', 0, 10], 1.45],
      [O + 10.6, ['poEditor', 0, 30], 1.45],
      [O + 11.4, ['poTotal', 200, 0], 1.7],
      [[O + 12.2, O + 13.4], ['recvDlg', 0, 20], 1.75],
      [[O + 14.6, P + 0.2], ['poTable', 0, -30], 1.3],
      [P + 1, ['navSuppliers', -180, 40], 1.5],
      [P + 2.2, ['supRow', 0, -60], 1.4],
      [P + 3.4, ['supRow', 0, -60], 1.45],
      [P + 4.2, ['payModal', 0, 30], 1.6],
      [P + 6.8, ['payModal', 0, 30], 1.62],
      [P + 7.8, ['supStats', 0, 80], 1.3],
      [E + 0.2, ['supStats', 0, 90], 1.32],
    ],
    cursor: [
      [V + 0.3, [1000, 700]],
      [V + 1.2, [900, 500]],
      [[V + 2.2, V + 2.6], ['navPO', 20, 4], m.poNavClick],
      [[O + 0.7, O + 1.1], ['newPO', 10, 4], m.newPOClick],
      [[O + 1.9, O + 2.2], ['supSel', 40, 6], m.supClick],
      [[O + 2.8, O + 3.1], ['supOpt', 30, 4], m.supPick],
      [[O + 3.5, O + 4.1], ['matSearch', 80, 6], m.q1Click],
      [[O + 4.5, O + 4.8], [`match_${BEANS.name}`, 60, 4], m.pick1],
      [[O + 5, O + 5.5], ['qty1', -10, 4], m.q1Qty],
      [[O + 5.8, O + 6.4], ['cost1', -10, 4], m.c1Click],
      [[O + 6.8, O + 7.5], ['matSearch', 80, 6], m.q2Click],
      [[O + 7.9, O + 8.2], [`match_${MILK.name}`, 60, 4], m.pick2],
      [[O + 8.4, O + 9], ['qty2', -10, 4], m.q2Qty],
      [[O + 9.2, O + 10], ['cost2', -30, 4], m.c2Click],
      [[O + 11, O + 11.5], ['saveRecvBtn', 0, 4], m.saveRecv],
      [[O + 13, O + 13.5], ['confirmRecv', 0, 4], m.confirmRecv],
      [
        [O + 14.8, P + 0.2],
        ['poNewRow', -260, 30],
      ],
      [[P + 0.7, P + 1.1], ['navSuppliers', 20, 4], m.supNavClick],
      [P + 2.6, ['supBal', 0, 20]],
      [[P + 3.4, P + 3.8], ['payBtn', 0, 4], m.payClick],
      [[P + 4.8, P + 5.3], ['fullBal', 20, 4], m.fullClick],
      [[P + 6.4, P + 6.9], ['payNow', 0, 4], m.payNow],
      [P + 8, ['supStats', -200, 60]],
    ],
    captions: [
      { at: V + 0.3, until: O, text: 'من «المورّدون» فوت على «أوامر الشراء»' },
      { at: O + 0.3, until: O + 3.4, text: 'أول خطوة: اعمل أمر شراء واختار المورّد' },
      { at: O + 3.5, until: O + 11, text: 'ضيف المواد: الكمية ضرب سعر الوحدة' },
      { at: O + 11.1, until: P, text: 'لمّا تستلم، البضاعة بتدخل المخزون والمبلغ بينكتب للمورّد' },
      { at: P + 0.3, until: P + 4.4, text: 'تاني خطوة: رصيد المورّد هو اللي إله عندك' },
      { at: P + 4.5, until: P + 6.9, text: 'سجّل الدفعة وسكّر الحساب' },
      { at: P + 7, until: E + 0.8, text: 'دفعت من الدرج؟ اختار «من درج الكاش»' },
    ],
    screens: t => <PurchaseScreens t={t} m={m} />,
  };
};

function PurchaseScreens(now: Now) {
  const { t, m } = now;
  const onOrders = during(t, m.poNavClick, m.supNavClick);
  return (
    <>
      <Sidebar
        active={onOrders ? 'navPO' : 'navSuppliers'}
        open={['purchasing']}
        pulses={{ purchasing: m.grpClick }}
      />
      <Main>{onOrders ? <POPage {...now} /> : <SuppliersPage {...now} />}</Main>
      <POEditor {...now} />
      <ReceiveDialog {...now} />
      <PayModal {...now} />
    </>
  );
}
