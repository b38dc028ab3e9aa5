import { api, orSaying } from '../app/api';

export const API = '/api/subscriptions';

/** A write of this area; `failure` is said when the server refuses without a reason. */
export function send<Answer>(
  method: 'post' | 'put' | 'delete',
  path: string,
  body: unknown,
  failure: string,
) {
  return orSaying('خطأ في الشبكة', api[method]<Answer>(API + path, body, { as: 'staff', failure }));
}

/** Adds a record to a list, or overwrites the one that is being edited. */
export const save = (list: string, edited: { id: number } | undefined, body: unknown) =>
  send(edited ? 'put' : 'post', edited ? `${list}/${edited.id}` : list, body, 'تعذّر الحفظ');

export const remove = (list: string, id: number) => send('delete', `${list}/${id}`, undefined, 'تعذّر الحذف');
