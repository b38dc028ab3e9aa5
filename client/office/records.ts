import { api, type Reply, type RequestOptions } from '../app/api';
import { translate } from '../i18n/language';

/** The path that answers a record, or the list to find it in where the server gives no single ones. */
export type RecordAt = string | { list: string; id: string | number };

const pathOf = (at: RecordAt) =>
  typeof at === 'string' ? at : `${at.list}/${encodeURIComponent(String(at.id))}`;

export const readPathOf = (at: RecordAt) => (typeof at === 'string' ? at : at.list);

/** The record in what its path answered; nothing when somebody has deleted it. */
export const recordIn = <Stored>(at: RecordAt, answer: unknown) =>
  (typeof at === 'string' ? answer : (answer as { id: unknown }[]).find(({ id }) => id === at.id)) as
    | Stored
    | undefined;

export const recordGone = () => translate('It is no longer there. Somebody has deleted it.');

/**
 * Saves by a route that replaces the whole record: `bodyFrom` gets the record as it stands at this moment, so
 * that only what this page changed becomes different.
 */
export async function replaceRecord<Stored, Answer = unknown>(
  at: RecordAt,
  bodyFrom: (now: Stored) => object,
  options: RequestOptions,
): Promise<Reply<Answer>> {
  const reply = await api.get(readPathOf(at), options);
  if (!reply.ok) return reply;
  const now = recordIn<Stored>(at, reply.data);
  if (!now) return { ok: false, status: 404, data: {}, error: recordGone(), code: 'not_found' };
  return api.put<Answer>(pathOf(at), bodyFrom(now), options);
}
