import { useRef } from 'react';
import { NO_ANSWER, type Reply } from '../app/api';
import { newIdempotencyKey } from '../app/callerId';

/**
 * Sends an action under a new id, or under its old one when the very same action got no answer before. `what`
 * tells the actions apart: another amount or another table must not pass for a repeat.
 */
export function useRepeatId() {
  const unanswered = useRef(new Map<string, string>()).current;
  return async <T>(what: unknown, send: (id: string) => Promise<Reply<T>>): Promise<Reply<T>> => {
    const key = JSON.stringify(what);
    const id = unanswered.get(key) ?? newIdempotencyKey();
    const reply = await send(id);
    if (!reply.ok && reply.code === NO_ANSWER) unanswered.set(key, id);
    else unanswered.delete(key);
    return reply;
  };
}
