import { useRef } from 'react';
import type { Reply } from '../app/api';
import { newIdempotencyKey } from '../app/callerId';

/**
 * The cloud answers a repeated key with its first reply and does not compare the bodies. So a body keeps its key
 * through every failure until it is booked, and another body gets another key.
 */
export function useKeyedSend() {
  const held = useRef<{ body: string; key: string }>(undefined);
  return async <T>(what: unknown, send: (callerId: string) => Promise<Reply<T>>): Promise<Reply<T>> => {
    const body = JSON.stringify(what);
    if (held.current?.body !== body) held.current = { body, key: newIdempotencyKey() };
    const reply = await send(held.current.key);
    if (reply.ok) held.current = undefined;
    return reply;
  };
}
