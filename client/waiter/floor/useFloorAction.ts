import { notifier } from '../../app/NotifyProvider';
import { useSubmit } from '../../app/useSubmit';
import { translate } from '../../i18n/language';
import { useRepeatId } from '../../orders/useRepeatId';
import { waiter } from '../session';
import { waiterErrorText } from '../waiterErrorText';

type FloorAction = {
  path: string;
  body: object;
  /** The field of the body that carries the caller id. Another table or colleague gets another id. */
  idField?: string;
};

/** Moves, merges and hand-overs: one at a time, safe to repeat, and the floor is read again after each. */
export function useFloorAction(reload: () => unknown) {
  const { notify } = notifier();
  const repeatable = useRepeatId();
  const { submit, busy } = useSubmit((_, { path, body, idField }: FloorAction) =>
    repeatable([path, body], id =>
      waiter.post(
        path,
        { ...body, ...(idField && { [idField]: id }) },
        { failure: translate('Something went wrong. Try again.') },
      ),
    ),
  );

  /** Gives whether it went through. */
  async function act<Answer>(action: FloorAction, done: (answer: Answer) => string): Promise<boolean> {
    const reply = await submit(action);
    if (!reply || reply.status === 401) return false;
    if (reply.ok) notify(done(reply.data as Answer), 'success');
    else notify(waiterErrorText(reply), 'error');
    if (reply.status !== 0) reload();
    return reply.ok;
  }

  return { act, busy };
}
