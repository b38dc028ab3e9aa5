import { NO_ANSWER, type Reply } from './api';
import { newIdempotencyKey } from './callerId';
import { createStore } from './store';

/**
 * Sends a form at most once at a time. Without an answer nobody knows whether the server has booked it, so
 * the next attempt repeats the caller id; an answer, also a refusal, ends it.
 */
export function createSubmission<Args extends unknown[], T>() {
  const state = createStore({ busy: false, error: '' });
  let callerId = newIdempotencyKey();

  return {
    state,

    async submit(
      send: (callerId: string, ...args: Args) => Promise<Reply<T>>,
      ...args: Args
    ): Promise<Reply<T> | undefined> {
      if (state.get().busy) return undefined;
      state.set({ busy: true, error: '' });
      let error = '';
      try {
        const reply = await send(callerId, ...args);
        if (reply.ok || reply.code !== NO_ANSWER) callerId = newIdempotencyKey();
        if (!reply.ok) error = reply.error;
        return reply;
      } finally {
        state.set({ busy: false, error });
      }
    },
  };
}
