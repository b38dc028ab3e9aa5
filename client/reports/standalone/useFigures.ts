import { useCallback, useEffect, useState } from 'react';
import { DAY_MS } from '../../../shared/durations';
import { api } from '../../app/api';
import { createLoader, NOTHING } from '../../app/loader';
import { notifier } from '../../app/NotifyProvider';
import { useStore } from '../../app/store';
import { type Load, REPORT_WITHIN } from '../../app/useLoad';
import { windowQuery } from '../range/reportRange';

export type Figures<Reply> = Load<Reply> & { busy: boolean };

type Options = {
  /** Adds a window of so many times 24 hours, which ends at the moment of each request. */
  lastDays?: number;
  /** A failure is also told in a notice, in the server's words. */
  tellFailure?: boolean;
};

/** Figures stay on the screen through a refresh and its failure, but never through a change of choice. */
export function useFigures<Reply>(
  path: string | null,
  { lastDays, tellFailure }: Options = {},
): Figures<Reply> {
  const [loader] = useState(createLoader<Reply>);
  const [running, setRunning] = useState(0);
  const state = useStore(loader.state);
  const choice = `${path} ${lastDays}`;

  const refresh = useCallback(async () => {
    if (path === null) return;
    const to = new Date();
    const window = lastDays ? `?${windowQuery({ from: new Date(+to - lastDays * DAY_MS), to })}` : '';
    setRunning(count => count + 1);
    await loader.load(choice, async (_, signal) => {
      const reply = await api.get<Reply>(path + window, { as: 'staff', signal, within: REPORT_WITHIN });
      if (!reply.ok && tellFailure && !signal.aborted) notifier().notify(reply.error, 'error');
      return reply;
    });
    setRunning(count => count - 1);
  }, [loader, choice, path, lastDays, tellFailure]);

  useEffect(() => {
    refresh();
    return loader.stop;
  }, [loader, refresh]);

  const { data, failed, error } = state.path === choice ? state : NOTHING;
  return { data, failed, error, refresh, busy: running > 0 };
}
