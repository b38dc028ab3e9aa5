import type { RefusalFacts } from '../../../../shared/refusals';
import { t } from '../../../i18n/language';
import { formatMoney } from '../../../ui/format';
import { confirm } from '../../notifier';

/** Asks about cash that is paid out of a drawer which, by the books, holds less. */
export const confirmPayout = ({ amount }: RefusalFacts['drawer_short']) =>
  confirm(
    t('By what was recorded, the drawer holds less than {amount}. Did all of it come from there?', {
      amount: formatMoney(amount),
    }),
    {
      title: t('Is the amount right?'),
      confirmText: t('Save anyway'),
      cancelText: t('Back'),
      danger: true,
    },
  );
