import { t } from '../../i18n/language';
import { confirm } from '../notifier';

/** Asks before somebody gives up an action that may be recorded already, and sends another one. */
export const confirmAnother = (confirmText: string): Promise<boolean> =>
  confirm(t('What you send next is recorded as a second one. Check first whether this one was recorded.'), {
    title: t('This may be recorded already.'),
    confirmText,
    danger: true,
  });
