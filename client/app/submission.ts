import type { Reply } from './api';
import { attempts } from './pageAttempts';
import { createStore } from './store';

/** Sends a form at most once at a time, and under its old id for as long as it may be booked without our knowing. */
export function createSubmission<Args extends unknown[], T>(form = attempts.openForm()) {
  const state = createStore({ busy: false, error: '', inDoubt: false });

  return {
    state,
    close: form.close,

    async submit(
      send: (callerId: string, ...args: Args) => Promise<Reply<T>>,
      ...args: Args
    ): Promise<Reply<T> | undefined> {
      if (state.get().busy) return undefined;
      state.set({ ...state.get(), busy: true, error: '' });
      let error = '';
      try {
        const reply = await form.send('', callerId => send(callerId, ...args));
        if (!reply.ok) error = reply.error;
        return reply;
      } finally {
        state.set({ busy: false, error, inDoubt: form.isInDoubt('') });
      }
    },

    startAfresh(): void {
      form.startAfresh('');
      state.set({ busy: false, error: '', inDoubt: false });
    },
  };
}
