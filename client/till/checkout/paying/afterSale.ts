import { notifier } from '../../../app/notifier';
import { orderTypeLabels } from '../../../app/shop/orderTypeLabels';
import { knownPaymentMethods } from '../../../app/shop/paymentMethods';
import { shopSettings } from '../../../app/shop/shopSettings';
import { shortageText } from '../../../app/shop/shortage';
import { translate as t } from '../../../i18n/language';
import { kickCashDrawer } from '../../../printing/drawer';
import { tellPrintProblem } from '../../../printing/notices';
import type { PrintOutcome } from '../../../printing/printOutcome';
import { printInKitchen, printReceipt } from '../../../printing/printSale';
import { printsInKitchen } from '../../cart/channels';
import { paidWithDrawerMethod } from '../../drawer';
import { isOpenTicketChannel } from '../saleTerms';
import type { SentSale } from './payment';
import { dueLabelOf, receiptOfSale } from './receiptOfSale';
import type { BookedOrder } from './sendSale';

/** What follows a booked sale. None of it can undo the sale, and the next customer does not wait for it. */
export async function afterSale(sale: SentSale, order: BookedOrder): Promise<void> {
  tellOfInvoiceAndStock(order);
  const opensDrawer = paidWithDrawerMethod(sale.payment, knownPaymentMethods());
  if (opensDrawer && shopSettings.get().value?.auto_open_drawer) kickCashDrawer();
  const printsReceipt = sale.payment.print && Boolean(sale.sold.selectedChannel?.print_customer_receipt ?? 1);
  // Side by side: the customer does not wait for a kitchen printer that is slow or gone.
  const receipt = printsReceipt ? printForCustomer(sale, order, opensDrawer) : undefined;
  await Promise.all([printForKitchen(sale, order, receipt), receipt]);
}

function tellOfInvoiceAndStock({ invoice, warnings }: BookedOrder): void {
  const { notify } = notifier();
  if (invoice?.jofotara_status === 'pending') {
    const text = t(
      'The invoice will be sent to the national billing system automatically when a connection is available.',
    );
    notify(text, 'warning', t('Invoice not sent'));
  }
  if (warnings.length > 0) {
    notify(warnings.map(shortageText).join('\n'), 'warning', t('Sale done — stock running low'));
  }
}

async function printForKitchen(sale: SentSale, { id, seq }: BookedOrder, receipt?: Promise<PrintOutcome>) {
  const { sold, terms, cashier } = sale;
  const { selectedChannel: channel, details, invoiceName } = sold;
  await printInKitchen({
    orderId: id,
    orderSeq: seq,
    items: sold.items,
    cashierName: cashier?.name,
    kitchenEnabled: printsInKitchen(channel),
    receipt,
    channelName: channel?.name,
    orderTypeLabel: t(orderTypeLabels[sold.orderType]),
    // A name that is only meant for the invoice is nobody the kitchen calls.
    tableLabel:
      (terms.detailsMode && details.name) || (isOpenTicketChannel(channel) ? invoiceName.trim() : ''),
    dueLabel: dueLabelOf(sale),
  });
}

async function printForCustomer(
  sale: SentSale,
  order: BookedOrder,
  openDrawer: boolean,
): Promise<PrintOutcome> {
  const outcome = await printReceipt(receiptOfSale(sale, order), { openDrawer });
  tellPrintProblem(outcome);
  return outcome;
}
