import { Play, Plus, X } from 'lucide-react';
import { r3 } from '../../../../shared/money/fils';
import { Btn, Dinars, Field, Labelled, PrimaryBtn, Select } from '../../kit/controls';
import { during, enter, typed } from '../../kit/motion';
import { Modal } from '../../kit/surfaces';
import { BEANS, MILK, withUnit } from '../cafe';
import type { Now } from './moments';
import { allowance, BATCH_COST, BATCHES, LINES, PREP, SAUCE, YIELD } from './sauce';

const MATERIALS = [BEANS, MILK, ...LINES].map(withUnit);

export function PrepForm({ t, m }: Now) {
  return (
    <Modal
      anchor="prepForm"
      opens={m.formOpen}
      closes={m.saved}
      width={540}
      title="تحضير جديد"
      answers={<PrimaryBtn anchor="fSave">حفظ</PrimaryBtn>}
    >
      <Field
        label="اسم التحضير *"
        anchor="fName"
        placeholder={`مثال: ${PREP}`}
        value={typed(PREP, t, m.nameType, 12)}
        focus={[m.formOpen, m.outClick]}
      />
      <div className="grid grid-cols-2 gap-3">
        <Labelled label="الصنف الناتج (نصف نهائي) *">
          <Select
            anchor="fOut"
            options={['اختر من المخزون...', ...MATERIALS, withUnit(SAUCE)]}
            choice={{ opens: m.outClick, picks: m.outPick, option: withUnit(SAUCE), anchor: 'optOut' }}
          />
        </Labelled>
        <Field
          label={t < m.outPick ? 'الناتج لكل طبخة *' : `الناتج لكل طبخة (${SAUCE.unit}) *`}
          anchor="fYield"
          value={t < m.yType ? 1 : YIELD}
          focus={[m.yClick, m.rows[0].select]}
        />
      </div>
      <Labelled label="المكونات لكل طبخة *">
        <Ingredients t={t} m={m} />
        <Btn anchor="addIng" kind="quiet" icon={Plus} className="justify-self-start">
          إضافة مكوّن
        </Btn>
      </Labelled>
      <Field label="ملاحظات" />
    </Modal>
  );
}

function Ingredients({ t, m }: Now) {
  const rows = m.rows.filter(({ add }) => t >= add);
  return rows.map(({ add, select, pick, quantity, type }, at) => (
    <div key={add} className="flex gap-2" style={{ opacity: enter(t, add, 0.25) }}>
      <Select
        anchor={`sel${at + 1}`}
        className="flex-1"
        options={['مادة...', ...MATERIALS]}
        choice={{ opens: select, picks: pick, option: withUnit(LINES[at]!), anchor: `opt${at + 1}` }}
      />
      <Field
        anchor={`qty${at + 1}`}
        className="w-28"
        placeholder="الكمية"
        value={typed(String(LINES[at]!.perBatch), t, type, 8)}
        focus={[quantity, m.rows[at + 1]?.add ?? m.saveClick]}
      />
      <Btn kind="quiet" icon={X} dim={rows.length === 1} />
    </div>
  ));
}

const BOX = 'grid gap-1 rounded-md bg-fill px-4 py-2 *:flex *:gap-4';

export function Produce({ t, m }: Now) {
  const batches = t < m.bType ? 1 : BATCHES;
  const figure = <span className={during(t, m.bSelect, m.bType) ? 'bg-info/25' : undefined}>{batches}</span>;
  const go = (
    <PrimaryBtn anchor="goBtn" icon={Play} flip>
      إنتاج
    </PrimaryBtn>
  );
  return (
    <Modal anchor="produce" opens={m.pmOpen} closes={m.produced} title={`إنتاج — ${PREP}`} answers={go}>
      <Labelled label="عدد الطبخات">
        <Field
          anchor="batches"
          className="h-14 justify-center text-2xl font-bold"
          value={figure}
          focus={[m.pmOpen, m.goClick]}
        />
        <small className="tv-faint">{allowance(0)}</small>
      </Labelled>
      <div data-anchor="consume" className={BOX}>
        {LINES.map(({ name, unit, perBatch, cost }) => (
          <p key={name}>
            <span className="flex-1">{name}</span>
            <span>
              <bdi className="tv-num">−{r3(perBatch * batches)}</bdi> {unit}
            </span>
            <Dinars value={cost * perBatch * batches} />
          </p>
        ))}
        <b className="justify-between border-t border-line pt-1">
          {SAUCE.name}
          <span className="tv-ok">
            <bdi className="tv-num">+{YIELD * batches}</bdi> {SAUCE.unit}
          </span>
        </b>
      </div>
      <div data-anchor="costBox" className={`${BOX} *:justify-between`}>
        <p>
          تكلفة المواد <Dinars value={BATCH_COST * batches} />
        </p>
        <b className="text-accent">
          التكلفة لكل {SAUCE.unit} <Dinars value={BATCH_COST / YIELD} />
        </b>
      </div>
    </Modal>
  );
}
