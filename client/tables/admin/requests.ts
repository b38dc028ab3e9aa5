import { api, type Reply } from '../../app/api';
import { phrase, translate } from '../../i18n/language';
import { readNumber } from '../../ui/typed';

export const PICK_A_BRANCH = phrase(
  'You are viewing all locations. Pick a location from the switcher first — tables belong to one branch.',
);

/** A change of the room, under `/api/tables`. */
export async function changeTables<T>(
  method: 'post' | 'put' | 'delete',
  path: string,
  body?: object,
  failure = translate('Failed to save'),
): Promise<Reply<T>> {
  const reply = await api[method]<T>(`/api/tables${path}`, body, { failure });
  return !reply.ok && reply.code === 'location_not_pinned'
    ? { ...reply, error: translate(PICK_A_BRANCH) }
    : reply;
}

/** 0 for what is empty or no number. */
export const wholeOf = (typed: string): number => Math.trunc(readNumber(typed) || 0);
