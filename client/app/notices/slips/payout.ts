import { t } from '../../../i18n/language';
import { confirm } from '../../notifier';

/** Asks about cash that is paid out of a drawer which holds less. */
export const confirmPayout = () =>
  confirm(t('There is less in the drawer than this amount. Did all of it come from there?'), {
    title: t('Is the amount right?'),
    confirmText: t('Save anyway'),
    cancelText: t('Back'),
    danger: true,
  });
