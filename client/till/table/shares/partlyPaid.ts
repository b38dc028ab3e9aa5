import { isBillOpen } from '../../../../shared/orders/standing';
import { notifier } from '../../../app/notifier';
import { translate as t } from '../../../i18n/language';
import { fetchBill } from '../billRequests';

/** Whether guests have paid a share of the open bill, which then can only be settled; if so, it says how. */
export async function isPartlyPaid(orderId: string): Promise<boolean> {
  const reply = await fetchBill(orderId);
  const isPaid = reply.ok && isBillOpen(reply.data) && reply.data.paid_total > 0;
  if (isPaid) {
    notifier().notify(
      t(
        'Guests have paid a part of this bill. Take off the dishes that nobody pays, or give a discount on them, then settle it.',
      ),
      'error',
    );
  }
  return isPaid;
}
