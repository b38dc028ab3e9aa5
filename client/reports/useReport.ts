import { useCallback, useState } from 'react';
import { DAY_MS } from '../../shared/durations';
import { api, type Reply, type RequestOptions } from '../app/api';
import { notifier } from '../app/NotifyProvider';
import { type Load, REPORT_WITHIN, useLoad } from '../app/useLoad';
import { windowQuery } from './range/reportRange';

export type ReportState = 'loading' | 'error' | 'empty' | 'ready';

type Report<Answer> = Load<Answer> & {
  state: ReportState;
  /** A request is under way. */
  busy: boolean;
};

type Options<Answer> = {
  isEmpty?: (reply: Answer) => boolean;
  /** Adds a window of so many times 24 hours, which ends at the moment of each request. */
  lastDays?: number;
  /** A failure is also told in a notice, in the server's words. */
  tellFailure?: boolean;
};

/** A report's reply and what to show of it. The figures outlast a refresh, and never a change of choice. */
export function useReport<Answer>(
  path: string | null,
  { isEmpty, lastDays, tellFailure }: Options<Answer> = {},
): Report<Answer> {
  const [running, setRunning] = useState(0);
  const get = useCallback(
    async <T>(choice: string, options: RequestOptions): Promise<Reply<T>> => {
      setRunning(count => count + 1);
      const reply = await api.get<T>(addressNow(choice), options);
      setRunning(count => count - 1);
      if (!reply.ok && tellFailure && !options.signal?.aborted) notifier().notify(reply.error, 'error');
      return reply;
    },
    [tellFailure],
  );
  const choice = path && lastDays ? `${path}#${lastDays}` : path;
  const load = useLoad<Answer>(choice, { as: 'staff', within: REPORT_WITHIN, get });
  return { ...load, state: stateOf(load, isEmpty), busy: running > 0 };
}

/** `/api/reports/tips#30` asks for the last 30 times 24 hours. */
function addressNow(choice: string): string {
  const [path = '', days] = choice.split('#');
  const to = new Date();
  return days ? `${path}?${windowQuery({ from: new Date(+to - +days * DAY_MS), to })}` : path;
}

function stateOf<Answer>({ data, failed }: Load<Answer>, isEmpty?: (reply: Answer) => boolean): ReportState {
  if (failed) return 'error';
  if (data === undefined) return 'loading';
  return isEmpty?.(data) ? 'empty' : 'ready';
}
