import { translate as t } from '../i18n/language';
import type { Reply } from './api';
import { notifier } from './notifier';

/**
 * Something was to be done in the web to a bill of a till that keeps books of its own, and never hears of it. So the cloud
 * has refused it once, and does it for somebody who says yes to that.
 */
export async function askToGoOn<T>(
  refused: Extract<Reply<T>, { ok: false }>,
  goOn: () => Promise<Reply<T>>,
): Promise<Reply<T>> {
  const text = t(
    'This order is from the till {name}, which does not hear of what is done here. Do it there, or go on and tell its cashier.',
    { name: String(refused.data.till ?? '') },
  );
  const isSure = await notifier().confirm(text, { confirmText: t('Go on here') });
  return isSure ? goOn() : { ...refused, error: t('Nothing was changed.') };
}
