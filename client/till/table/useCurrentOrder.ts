import type { Bill } from '../../../shared/orders/bill';
import { useLoad } from '../../app/reading/useLoad';
import { meansAnother, type Press } from '../../ui/doubleTap';
import { billPath } from './billRequests';

/** An order as it is now. A list's row may be an hour old, so it only stands in until the answer comes. */
export function useCurrentOrder<Listed extends { id: string }>(listed: Listed) {
  const { data, refresh } = useLoad<Bill>(billPath(listed.id));

  /** For an order that turned out to be another by now, in an action that `began` with this press. */
  async function readAgain(began: Press | null) {
    await refresh();
    meansAnother(began); // its second half would confirm what nobody has looked at
  }

  return { order: data ? { ...listed, ...data } : listed, readAgain };
}
