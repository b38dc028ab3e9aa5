import { formatOrderRef } from '../../shared/orders/reference';
import { notifier } from '../app/notifier';
import { fetchLater } from '../app/pages/page';
import { translate as t } from '../i18n/language';
import type { ReceiptData } from '../receipts/receiptData';
import { drawReceipt } from './drawReceipt';
import type { KitchenOrder } from './kitchen/kitchenOrder';
import type { PrintOutcome } from './printOutcome';
import type { ReceiptPrintOptions } from './printTransport';
import { hasKitchenPrinters, printTransport } from './transports';

/** Only a device that prints without a dialog needs it. */
const ownPaper = () => import('./kitchen/ownPaper');
if (hasKitchenPrinters()) fetchLater(ownPaper);

/**
 * Prints a customer's receipt on this device's receipt printer. One that does not come out waits on the banner; where
 * the browser's dialog prints, the person sees it there.
 */
export async function printReceipt(
  receipt: ReceiptData,
  options?: ReceiptPrintOptions,
): Promise<PrintOutcome> {
  const own = hasKitchenPrinters() ? await ownPaper().catch(() => undefined) : undefined;
  const print = () => drawReceipt(receipt, options);
  return own && receipt.orderId ? own.printOwnReceipt(receipt, print) : print();
}

/** Prints an order's tickets in the kitchen. Never throws; what does not come out waits on the banner. */
export async function printInKitchen(order: KitchenOrder): Promise<void> {
  if (order.items.length === 0 || !hasKitchenPrinters()) return;
  try {
    const [{ kitchen }, { printOwnTickets }] = await Promise.all([printTransport(), ownPaper()]);
    if (kitchen) await printOwnTickets(kitchen, order);
  } catch (error) {
    console.error('[kitchen-routing]', error);
    const text = t('This did not reach the kitchen. Tell the kitchen yourself.');
    notifier().notify(text, 'error', undefined, { order: formatOrderRef(order.orderSeq, order.orderId) });
  }
}
