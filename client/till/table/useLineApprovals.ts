import { useManagerApproval } from '../../app/approval/useManagerApproval';
import { useLang } from '../../i18n/language';

/** Asks the manager before a dish that the kitchen knows is changed, and says what is about to happen to it. */
export function useLineApprovals() {
  const { t } = useLang();
  return {
    removal: useManagerApproval({
      permission: 'pos.void_line',
      title: t('Remove from table'),
      description: t('Enter the manager PIN to remove this item from the table.'),
    }),
    moving: useManagerApproval({
      permission: 'pos.void_line',
      title: t('Move item'),
      description: t('Enter the manager PIN to move this item to another table.'),
    }),
    discounting: useManagerApproval({
      permission: 'pos.discount_over',
      title: t('Discount on a sent item'),
      description: t('Enter the manager PIN to discount this item on the table.'),
    }),
  };
}
