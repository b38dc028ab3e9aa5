import { FlaskConical, Plus, Trash2 } from 'lucide-react';
import { Btn, Field, PrimaryBtn, Select } from '../../kit/controls';
import { enter, typed } from '../../kit/motion';
import { Modal } from '../../kit/surfaces';
import { BEANS, CUPS, LEMON, MILK, SUGAR, withUnit } from '../cafe';
import { MINT } from './InventoryPage';
import type { Now } from './moments';

const MATS = ['اختر المادة…', ...[BEANS, MILK, SUGAR, CUPS, LEMON, MINT].map(withUnit)];

export function RecipeModal({ t, m }: Now) {
  const lines = [
    {
      number: 1,
      material: BEANS,
      quantity: '18',
      unit: 'غم',
      at: [m.ra1, m.s1Click, m.m1Pick, m.q1RClick, m.q1RType, m.ra2] as const,
    },
    {
      number: 2,
      material: MILK,
      quantity: '200',
      unit: 'مل',
      at: [m.ra2, m.s2Click, m.m2Pick, m.q2RClick, m.q2RType, m.saveClick] as const,
    },
  ];
  return (
    <Modal
      anchor="modal"
      opens={m.modalOpen}
      closes={m.saved}
      width={560}
      title="الوصفة"
      icon={FlaskConical}
      answers={<PrimaryBtn anchor="saveRecipe">حفظ الوصفة</PrimaryBtn>}
    >
      <p className="tv-quiet">
        المواد الخام المستخدمة لكل كابتشينو. اختر وحدة فرعية (مل / غم) لإدخال كميات كسرية.
      </p>
      {t < m.ra1 && <p className="tv-faint py-2 text-center">لا توجد مكوّنات مرتبطة. أضف واحداً بالأسفل.</p>}
      {lines.map(({ number, material, quantity, unit, at: [added, opens, picks, leaves, types, done] }) =>
        t < added ? null : (
          <div key={number} className="flex gap-2" style={{ opacity: enter(t, added, 0.25) }}>
            <Select
              anchor={`sel${number}`}
              className="flex-1"
              options={MATS}
              choice={{ opens, picks, leaves, option: withUnit(material), anchor: `opt${number}` }}
            />
            <Field
              anchor={`qty${number}`}
              className="w-20"
              placeholder="الكمية"
              value={typed(quantity, t, types, 8)}
              focus={[leaves, done]}
            />
            <Select className={t < picks ? 'invisible w-20' : 'w-20'} options={[unit]} />
            <Btn kind="quiet" icon={Trash2} />
          </div>
        ),
      )}
      <Btn anchor="raBtn" kind="quiet" icon={Plus} className="justify-self-start">
        إضافة مكوّن
      </Btn>
    </Modal>
  );
}
