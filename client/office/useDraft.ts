import { useState } from 'react';
import type { Reply } from '../app/api';
import { useSubmit } from '../app/useSubmit';
import { useUnsavedGuard } from '../app/useUnsavedGuard';

type Saving<Values, Answer> = {
  /** What keeps the values from being sent, beyond what each field says itself. */
  problem?: (values: Values) => string | false | undefined;
  /** `callerId` stays the same until an answer comes. */
  send: (values: Values, callerId: string) => Promise<Reply<Answer>>;
  onSaved?: (answer: Answer, values: Values) => unknown;
};

export type Draft<Values> = {
  values: Values;
  set: (change: Partial<Values> | ((values: Values) => Partial<Values>)) => void;
  /** For a field: `<TextField {...draft.field('name')} />`. */
  field: <Name extends keyof Values>(
    name: Name,
  ) => { value: Values[Name]; onChange: (value: Values[Name]) => void };
  /** For a checkbox or a switch. */
  flag: (name: keyof Values) => { checked: boolean; onChange: (checked: boolean) => void };
  /** Starts afresh from other values, which count as saved. */
  reset: (values: Values) => void;
  dirty: boolean;
  busy: boolean;
  /** Why the last save did not go through. */
  error: string;
  save: () => Promise<void>;
  mayLeave: () => Promise<boolean>;
};

/** A form's values on their way to the server. Mount it inside `Loaded`: it starts from `initial` once. */
export function useDraft<Values extends object, Answer = unknown>(
  initial: Values | (() => Values),
  { problem, send, onSaved }: Saving<Values, Answer>,
): Draft<Values> {
  const [stored, setStored] = useState(initial);
  const [values, setValues] = useState(stored);
  const [error, setError] = useState('');
  const { submit, busy } = useSubmit(callerId => send(values, callerId));
  const dirty = values !== stored && JSON.stringify(values) !== JSON.stringify(stored);
  const { mayLeave, saved } = useUnsavedGuard(dirty);

  const set: Draft<Values>['set'] = change =>
    setValues(old => ({ ...old, ...(typeof change === 'function' ? change(old) : change) }));
  const setter = (name: keyof Values) => (value: unknown) => set({ [name]: value } as Partial<Values>);

  async function save() {
    const refusal = problem?.(values);
    setError(refusal || '');
    const reply = refusal ? undefined : await submit();
    if (!reply) return;
    if (!reply.ok) return setError(reply.error);
    saved();
    setStored(values);
    await onSaved?.(reply.data, values);
  }

  return {
    values,
    set,
    field: name => ({ value: values[name], onChange: setter(name) }),
    flag: name => ({ checked: Boolean(values[name]), onChange: setter(name) }),
    reset(fresh) {
      setStored(fresh);
      setValues(fresh);
      setError('');
    },
    dirty,
    busy,
    error,
    save,
    mayLeave,
  };
}
