// The three places where the cashier deals with the drawer.
import {
  ArrowDownToLine,
  ArrowUpFromLine,
  CalendarCheck,
  ClipboardCheck,
  Lock,
  LogOut,
  Printer,
  Settings,
} from 'lucide-react';
import { classes } from '../../../ui/classes';
import { Icon } from '../../../ui/Icon';
import { Btn, Choices, Dinars, Field, fils, PrimaryBtn } from '../../kit/controls';
import { enter, fadeOut, typed } from '../../kit/motion';
import { Modal } from '../../kit/surfaces';
import { CASHIER } from '../cafe';
import type { Now } from './moments';

const [FLOAT, CASH_SALES, CASH_OUT] = [50, 86.5, 5];
const EXPECTED = FLOAT + CASH_SALES - CASH_OUT;
const COUNT_FIELD = 'h-14 justify-center text-2xl font-bold';

/** The day's first shift, and after the close the one that follows it. */
export function OpenShift({ t, m }: Now) {
  const isNext = t >= m.csDone;
  const counted = isNext ? '' : typed(String(FLOAT), t, m.openType, 6);
  return (
    <div className="grid flex-1 place-content-center bg-ground">
      <div data-anchor="openCard" className="grid w-md gap-4 rounded-lg bg-panel p-6">
        <header className="grid justify-items-center gap-1 text-center">
          <span className="tv-thumb">
            <Icon of={Lock} />
          </span>
          <h2 className="text-xl font-bold">فتح وردية</h2>
          <p className="tv-quiet">مرحباً {CASHIER} — عُدّ النقد في الدرج للبدء.</p>
        </header>
        <p className="grid justify-items-center rounded-md bg-accent-soft p-3">
          الرصيد الافتتاحي المتوقع
          <Dinars value={isNext ? EXPECTED : FLOAT} className="text-2xl font-bold" />
        </p>
        <Field
          label="المبلغ الفعلي المعدود في الدرج الآن"
          anchor="openInput"
          className={COUNT_FIELD}
          placeholder="0.000"
          value={counted}
          focus={[m.openClick, m.startClick]}
        />
        <PrimaryBtn anchor="startBtn" className="tv-btn-lg" dim={!counted}>
          بدء الوردية
        </PrimaryBtn>
        {isNext && (
          <div className="-mt-2 grid gap-2">
            <p className="tv-faint text-center">أو</p>
            <Btn icon={CalendarCheck}>إنهاء اليوم</Btn>
          </div>
        )}
        <footer className="flex items-center justify-center">
          <Btn kind="quiet" icon={Settings}>
            لوحة الإدارة
          </Btn>
          ·
          <Btn kind="quiet" icon={LogOut} flip>
            تسجيل الخروج
          </Btn>
        </footer>
      </div>
    </div>
  );
}

export function MockCashMovementDialog({ t, m }: Now) {
  const amount = typed(String(CASH_OUT), t, m.cmAmtType, 8);
  const record = (
    <PrimaryBtn anchor="cmRecordBtn" dim={!amount}>
      تسجيل
    </PrimaryBtn>
  );
  return (
    <Modal anchor="cmModal" opens={m.cmOpen} closes={m.cmDone} title="حركة نقدية" answers={record}>
      <Choices
        bar
        choices={[
          ['سحب نقدي', ArrowUpFromLine],
          ['إيداع نقدي', ArrowDownToLine],
        ]}
      />
      <Field
        label="المبلغ (دينار)"
        anchor="cmAmount"
        className={COUNT_FIELD}
        placeholder="0.000"
        value={amount}
        focus={[m.cmOpen, m.cmReasonClick]}
      />
      <Field
        label="السبب (اختياري)"
        anchor="cmReason"
        placeholder="مثال: دفعة مورّد، تعزيز فكّة"
        value={typed('شراء ثلج', t, m.cmReasonType)}
        focus={[m.cmReasonClick, m.cmRecord]}
      />
    </Modal>
  );
}

const SUMMARY = { 'الرصيد الافتتاحي': FLOAT, 'المبيعات النقدية': CASH_SALES, 'سحب نقدي': -CASH_OUT };

export function CloseShift({ t, m }: Now) {
  const counted = typed(String(EXPECTED), t, m.csType, 7);
  const difference = Number(counted) - EXPECTED;
  const tint = 12 * enter(t, m.csOpen + 1.2, 0.5) * fadeOut(t, m.csType, 0.6);
  const close = (
    <PrimaryBtn anchor="csSubmitBtn" icon={Printer} dim={!counted}>
      إغلاق وطباعة
    </PrimaryBtn>
  );
  return (
    <Modal
      anchor="csModal"
      opens={m.csOpen}
      closes={m.csDone}
      title="إنهاء الوردية"
      icon={ClipboardCheck}
      answers={close}
    >
      <div data-anchor="csLines" className="*:flex *:justify-between *:px-2 *:py-1">
        {Object.entries(SUMMARY).map(([label, amount]) => (
          <p key={label} className="tv-quiet">
            {label} <bdi className="tv-num">{fils(amount)}</bdi>
          </p>
        ))}
        <b
          className="border-t border-edge"
          style={{ background: `color-mix(in srgb, var(--accent) ${tint}%, transparent)` }}
        >
          النقد المتوقّع في الدرج <bdi className="tv-num">{fils(EXPECTED)}</bdi>
        </b>
      </div>
      <Field
        label="النقد الفعلي المعدود في الدرج"
        anchor="csInput"
        className={COUNT_FIELD}
        placeholder="0.000"
        value={counted}
        focus={[m.csOpen, m.csSubmit]}
      />
      {/* Its place is kept, or the dialog would jump at the first digit. */}
      <b
        className={classes(
          'flex justify-between rounded-md bg-fill p-2 text-lg',
          difference === 0 ? 'tv-ok' : 'tv-warn',
          !counted && 'invisible',
        )}
      >
        الفروقات: <bdi className="tv-num">{fils(difference)}</bdi>
      </b>
    </Modal>
  );
}
