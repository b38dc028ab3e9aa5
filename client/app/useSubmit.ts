import { useState } from 'react';
import type { Reply } from './api';
import { useStore } from './store';
import { createSubmission } from './submission';

type Submit<Args extends unknown[], T> = {
  /** Gives the reply, or nothing while an earlier press is still under way. */
  submit: (...args: Args) => Promise<Reply<T> | undefined>;
  busy: boolean;
  /** Why the last attempt did not succeed; empty again with the next one. */
  error: string;
};

/** One per form or confirmation: `useSubmit((callerId, sale: Sale) => api.post('/api/…', sale, { callerId }))`. */
export function useSubmit<Args extends unknown[], T>(
  send: (callerId: string, ...args: Args) => Promise<Reply<T>>,
): Submit<Args, T> {
  const [submission] = useState(createSubmission<Args, T>);
  const { busy, error } = useStore(submission.state);
  return { submit: (...args) => submission.submit(send, ...args), busy, error };
}
