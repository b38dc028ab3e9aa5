import { useEffect } from 'react';
import { watchReplies } from '../app/api';
import { type Load, useLoad } from '../app/useLoad';

/** A whole list to choose from, read again whenever this page has written to a path that may change it. */
export function useList<Row>(path: string | null, changedBy: RegExp): Load<Row[]> {
  const list = useLoad<Row[]>(path, { as: 'staff' });
  const { refresh } = list;
  useEffect(
    () =>
      watchReplies((written, reply, method) => {
        if (method !== 'GET' && reply.ok && changedBy.test(written)) refresh();
      }),
    [refresh, changedBy],
  );
  return list;
}
