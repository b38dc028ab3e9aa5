import { factsOf, type Reply } from '../app/api';
import { notifier } from '../app/notifier';
import { translate as t } from '../i18n/language';

type Headers = Record<string, string>;

/**
 * Sends what is done in the web to an order of a till that keeps books of its own. The cloud refuses it once: that till
 * never hears of a refund or a payment made here, so somebody has to say yes to that. `agreed` remembers that they did,
 * for the guests who pay one by one.
 */
export async function withTillNotTold<T>(
  send: (headers: Headers) => Promise<Reply<T>>,
  agreed: Headers = {},
): Promise<Reply<T>> {
  const reply = await send(agreed);
  const notTold = factsOf(reply, 'till_not_told');
  if (reply.ok || !notTold) return reply;
  const text = t(
    'This order is from the till {name}, which does not hear of refunds and payments made here. Tell its cashier, or they may do it a second time.',
    { name: notTold.till ?? '' },
  );
  const isSure = await notifier().confirm(text, { confirmText: t('Go on here') });
  if (!isSure) return { ...reply, error: t('Nothing was changed.') };
  agreed['x-till-not-told'] = '1';
  return send(agreed);
}
