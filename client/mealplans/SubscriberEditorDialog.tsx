import type { Subscriber, SubscriberRequest } from '../../shared/mealPlans';
import { FormDialog } from '../office/FormDialog';
import { FreshRecord } from '../office/FreshRecord';
import { useDraft } from '../office/useDraft';
import { TextArea } from '../ui/TextArea';
import { TextField } from '../ui/TextField';
import { API, save } from './requests';

type Props = { subscriber?: Subscriber; onClose: () => void };

export function SubscriberEditorDialog({ subscriber, onClose }: Props) {
  const at = subscriber && { list: `${API}/subscribers`, id: subscriber.id };
  return (
    <FreshRecord<Subscriber | undefined> at={at} title="تعديل مشترك" onClose={onClose}>
      {stored => <SubscriberForm subscriber={stored} onClose={onClose} />}
    </FreshRecord>
  );
}

function SubscriberForm({ subscriber, onClose }: Props) {
  const draft = useDraft(
    { name: subscriber?.name ?? '', phone: subscriber?.phone ?? '', notes: subscriber?.notes ?? '' },
    {
      problem: ({ name, phone }) => (!name.trim() || !phone.trim()) && 'الاسم ورقم الهاتف مطلوبان',
      send: (values, callerId, changes) =>
        save<Subscriber, SubscriberRequest>(
          '/subscribers',
          subscriber,
          values,
          now => ({ ...now, ...changes() }),
          callerId,
        ),
      done: subscriber ? 'تم تحديث المشترك' : 'تمت إضافة المشترك',
      onSaved: onClose,
    },
  );
  return (
    <FormDialog
      dir="rtl"
      title={subscriber ? 'تعديل مشترك' : 'إضافة مشترك'}
      saveLabel={draft.busy ? 'جارٍ الحفظ…' : 'حفظ'}
      draft={draft}
      onClose={onClose}
    >
      <TextField label="الاسم" {...draft.field('name')} />
      <TextField label="رقم الهاتف" kind="phone" {...draft.field('phone')} />
      <TextArea label="ملاحظات (اختياري)" rows={2} {...draft.field('notes')} />
    </FormDialog>
  );
}
