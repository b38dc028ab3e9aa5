import { translate as t } from '../../i18n/language';
import { notifier } from '../notifier';

/**
 * Something was to be done in the web to a bill of a till that keeps books of its own, and never hears of it. The cloud
 * has refused it, and does it for somebody who says yes to that.
 */
export const mayGoOnUntold = (till: unknown): Promise<boolean> =>
  notifier().confirm(
    t(
      'This order is from the till {name}, which does not hear of what is done here. Do it there, or go on and tell its cashier.',
      { name: String(till ?? '') },
    ),
    { confirmText: t('Go on here') },
  );
