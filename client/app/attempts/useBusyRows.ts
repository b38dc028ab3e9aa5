import { useState } from 'react';

/** Which rows of a list have something under way, by their ids. */
export function useBusyRows() {
  const [busy, setBusy] = useState<string[]>([]);

  async function whileBusy<T>(id: string, action: () => Promise<T>): Promise<T> {
    setBusy(ids => [...ids, id]);
    try {
      return await action();
    } finally {
      setBusy(ids => ids.filter(other => other !== id));
    }
  }

  return { isBusy: (id: string) => busy.includes(id), whileBusy };
}
