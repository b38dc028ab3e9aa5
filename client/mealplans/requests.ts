import { api, orSaying } from '../app/api';
import { replaceRecord } from '../office/records';

export const API = '/api/subscriptions';

/** A write of this area; `failure` is said when the server refuses without a reason. */
export function send<Answer>(method: 'post' | 'delete', path: string, body: unknown, failure: string) {
  return orSaying('خطأ في الشبكة', api[method]<Answer>(API + path, body, { as: 'staff', failure }));
}

/** Adds a record to a list, or changes the one that is being edited: `changed` makes its body of how it stands by now. */
export function save<Stored extends object>(
  list: string,
  edited: { id: number } | undefined,
  body: object,
  changed: (now: Stored) => object,
) {
  if (!edited) return send('post', list, body, 'تعذّر الحفظ');
  const at = { list: API + list, id: edited.id };
  const options = { as: 'staff', failure: 'تعذّر الحفظ' } as const;
  return orSaying('خطأ في الشبكة', replaceRecord<Stored>(at, changed, options));
}

export const remove = (list: string, id: number) => send('delete', `${list}/${id}`, undefined, 'تعذّر الحذف');
