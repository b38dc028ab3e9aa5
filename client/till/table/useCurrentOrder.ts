import type { Bill } from '../../../shared/orders/storedOrder';
import { useLoad } from '../../app/useLoad';
import { billPath } from './billRequests';

/** An order as it is now. A list's row may be an hour old, so it only stands in until the answer comes. */
export function useCurrentOrder<Listed extends { id: string }>(listed: Listed) {
  const { data, refresh } = useLoad<Bill>(billPath(listed.id));
  return { order: data ? { ...listed, ...data } : listed, readAgain: refresh };
}
