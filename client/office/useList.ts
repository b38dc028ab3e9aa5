import { useAfterWrites } from '../app/reading/useAfterWrites';
import { type Load, useLoad } from '../app/reading/useLoad';

/** A whole list to choose from, read again whenever this page has written to a path that may change it. */
export function useList<Row>(path: string | null, changedBy: RegExp): Load<Row[]> {
  const list = useLoad<Row[]>(path, { as: 'staff' });
  useAfterWrites(changedBy, list.refresh);
  return list;
}
