import { Package, Pencil, Trash2 } from 'lucide-react';
import type { MealPlan } from '../../shared/mealPlans';
import { useLoad } from '../app/reading/useLoad';
import { countedInArabic } from '../i18n/texts';
import { AddButton } from '../office/AddButton';
import { Loaded } from '../office/Loaded';
import { useAction } from '../office/useAction';
import { useOpenDialog } from '../office/useOpenDialog';
import { Badge } from '../ui/Badge';
import { IconButton } from '../ui/Button';
import { HeadActions } from '../ui/Page';
import { Empty } from '../ui/States';
import { priceText, QuotaChips } from './figures';
import { PlanEditorDialog } from './PlanEditorDialog';
import { API, remove } from './requests';

export function PlansPage() {
  const plans = useLoad<MealPlan[]>(`${API}/plans`, { as: 'staff' });
  const { run } = useAction(plans.refresh);
  const { open, setOpen, close } = useOpenDialog<MealPlan>(plans.refresh);

  const deletePlan = ({ id, name }: MealPlan) =>
    run({
      key: `delete:${id}`,
      ask: {
        title: 'حذف باقة؟',
        confirmText: 'حذف',
        message: `حذف الباقة "${name}"؟ لن يؤثر ذلك على الاشتراكات المفعّلة سابقاً.`,
      },
      send: () => remove('/plans', id),
      done: 'تم حذف الباقة',
    });

  return (
    <>
      <HeadActions>
        <AddButton label="إضافة باقة" reload={plans.refresh}>
          {close => <PlanEditorDialog onClose={close} />}
        </AddButton>
      </HeadActions>
      <Loaded
        of={plans}
        failure={plans.error}
        empty={<Empty icon={Package} title="لا توجد باقات بعد. أنشئ أول باقة." />}
      >
        {rows => (
          <ul className="grid grid-cols-[repeat(auto-fill,minmax(17rem,1fr))] gap-4">
            {rows.map(plan => (
              <PlanCard
                key={plan.id}
                plan={plan}
                onEdit={() => setOpen(plan)}
                onDelete={() => deletePlan(plan)}
              />
            ))}
          </ul>
        )}
      </Loaded>
      {open && <PlanEditorDialog plan={open} onClose={close} />}
    </>
  );
}

function PlanCard({ plan, onEdit, onDelete }: { plan: MealPlan; onEdit: () => void; onDelete: () => void }) {
  return (
    <li className="grid content-start gap-2 rounded-md border border-line bg-panel p-4">
      <header className="flex items-center">
        <h2 className="me-auto min-w-0 font-bold text-lg wrap-anywhere">
          <bdi>{plan.name}</bdi>
        </h2>
        <IconButton icon={Pencil} label="تعديل" onClick={onEdit} />
        <IconButton icon={Trash2} label="حذف" className="tv-bad" onClick={onDelete} />
      </header>
      <b className="text-2xl">{priceText(plan.price)}</b>
      <div className="flex flex-wrap gap-1">
        <Badge tone="info">
          {countedInArabic(plan.duration_days, ['يوم واحد', 'يومان', '{n} أيام', '{n} يوماً'])}
        </Badge>
        <QuotaChips meals={plan.meals} />
      </div>
      {plan.notes && (
        <p className="tv-quiet border-line border-t pt-2 wrap-anywhere">
          <bdi>{plan.notes}</bdi>
        </p>
      )}
    </li>
  );
}
