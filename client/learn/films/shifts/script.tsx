import { mapTuple } from '../../../../shared/mapTuple';
import { CENTRE, type Episode, nextEpisode, seriesKicker } from '../../kit/script';
import { CloseShift, MockCashMovementDialog, OpenShift } from './drawer';
import { MockTill } from './MockTill';
import { momentsOf, type Now } from './moments';

/** A shift is opened, cash leaves its drawer, and it is closed with a count. */
export const Episode3: Episode = cue => {
  const [O, C, X, E] = mapTuple(['Open', 'Cash', 'Close', 'Outro'], cue);
  const m = momentsOf(cue);
  return {
    opening: { kicker: seriesKicker('٣'), first: 'الكاشير', second: 'فتح وإغلاق الوردية' },
    closing: { at: E + 1.2, ...nextEpisode('٤', 'المشتريات والموردون'), size: 100 },
    camera: [
      [O, CENTRE, 1],
      [O + 1.2, ['openInput', 0, -20], 1.55],
      [O + 4.3, ['openInput', 0, 20], 1.6],
      [[C + 0.2, C + 0.9], CENTRE, 1],
      [[C + 1.7, C + 2.1], ['shiftBadge', 20, 60], 1.9],
      [C + 2.8, ['cmModal'], 1.55],
      [C + 6.2, ['cmModal'], 1.58],
      [C + 7.2, ['shiftBadge', 20, 60], 1.8],
      [X + 1.4, ['shiftBadge', 20, 60], 1.85],
      [X + 2.2, ['csModal', 0, 20], 1.6],
      [X + 4.2, ['csLines', 0, 100], 1.75],
      [X + 5.6, ['csInput', 0, 20], 1.75],
      [X + 7.8, ['csInput', 0, 40], 1.7],
      [X + 8.8, ['openCard', 0, 20], 1.35],
      [E + 0.2, ['openCard', 0, 20], 1.4],
    ],
    cursor: [
      [O + 0.4, [1000, 760]],
      [[O + 1.4, O + 3.4], ['openInput', 60, 8], m.openClick],
      [[O + 4, O + 4.6], ['startBtn', 60, 6], m.startClick],
      [C + 0.8, [900, 400]],
      [[C + 1.6, C + 2.3], ['hdrCash', 0, 4], m.cashClick],
      [
        [C + 3, C + 3.5],
        ['cmAmount', 60, 10],
      ],
      [[C + 3.7, C + 5.2], ['cmReason', 60, 8], m.cmReasonClick],
      [[C + 5.8, C + 6.4], ['cmRecordBtn', 0, 4], m.cmRecord],
      [X + 0.2, ['hdrCash', 0, 30]],
      [[X + 1, X + 1.6], ['hdrClose', 0, 4], m.closeClick],
      [X + 3.2, ['csLines', -120, 60]],
      [
        [X + 4, X + 7],
        ['csInput', 60, 10],
      ],
      [[X + 7.5, X + 8], ['csSubmitBtn', 0, 4], m.csSubmit],
      [X + 9.2, ['openCard', 140, 40]],
    ],
    captions: [
      { at: O + 0.3, until: O + 3, text: 'أول خطوة: عدّ الكاش اللي بالدرج وافتح الوردية' },
      { at: O + 3.1, until: C + 0.8, text: 'أي فرق عن الرصيد المتوقّع ببيّن بالتقرير' },
      { at: C + 0.9, until: C + 3.6, text: 'رقم الوردية ببيّن فوق، على شاشة الكاشير' },
      { at: C + 3.7, until: X + 0.6, text: 'طلّعت مصاري من الدرج؟ سجّلها حركة نقدية' },
      { at: X + 0.7, until: X + 4.2, text: 'تاني خطوة: سكّر الوردية وراجع ملخّص الدرج' },
      { at: X + 4.3, until: X + 7.6, text: 'اكتب الكاش اللي عدّيته، والفرق بطلعلك على طول' },
      { at: X + 7.9, until: E + 0.8, text: 'التقرير بينطبع، واللي عدّيته بصير رصيد الوردية الجاي' },
    ],
    screens: t => <ShiftScreens t={t} m={m} />,
  };
};

function ShiftScreens(now: Now) {
  const { t, m } = now;
  return (
    <>
      {t < m.started || t >= m.csDone ? <OpenShift {...now} /> : <MockTill {...now} />}
      <MockCashMovementDialog {...now} />
      <CloseShift {...now} />
    </>
  );
}
