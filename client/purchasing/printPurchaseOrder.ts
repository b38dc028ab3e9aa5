import type { PurchaseOrder } from '../../shared/purchasing/orders';
import { notifier } from '../app/NotifyProvider';
import { shopSettings } from '../app/shopSettings';
import type { Translate } from '../i18n/language';
import { printHtmlDocument } from '../printing/printHtmlDocument';
import { momentOf } from '../ui/format';
import {
  buildPurchaseDocHtml,
  type DocBusinessHeader,
  documentTime,
  purchaseDocRows,
} from './purchaseDocHtml';
import { purchaseStatusLabel } from './status';

/** Prints an order on A4, and says so when it cannot. */
export async function printPurchaseOrder(order: PurchaseOrder, t: Translate): Promise<void> {
  try {
    const { subtotal, tax_total: taxTotal, tax_rate: taxRate, supplier_tax_number } = order;
    const paper = {
      title: t('Purchase Order'),
      reference: order.reference,
      dateLabel: documentTime(momentOf(order.created_at) ?? new Date()),
      statusLabel: purchaseStatusLabel(order.status, t),
      partyLabel: t('Supplier'),
      partyName: order.supplier_name ?? '',
      ...(order.tax_invoice === 1 && {
        partyTaxNumber: supplier_tax_number ?? '',
        subtotal,
        taxTotal,
        taxRate,
      }),
      intro: t('Please supply the items listed below.'),
      rows: purchaseDocRows(order.lines),
      total: order.total,
      notes: order.notes,
      createdBy: order.created_by,
      showSignatures: true,
    };
    await printA4Document(buildPurchaseDocHtml(paper, await fetchDocHeader(), t));
  } catch {
    notifier().notify(t('Failed to prepare the document.'), 'error');
  }
}

const printA4Document = (html: string) =>
  printHtmlDocument(html, { pageWidth: '210mm', pageHeight: '297mm' });

/** Without the settings the document has no head, and is printed all the same. */
async function fetchDocHeader(): Promise<DocBusinessHeader> {
  await shopSettings.reload();
  const settings = shopSettings.get().value ?? {};
  return {
    name: settings.business_name ?? '',
    address: settings.business_address ?? '',
    phone: settings.business_phone ?? '',
    logoDataUrl: settings.logo_data_url ?? '',
    taxNumber: settings.jofotara_seller_tin ?? '',
  };
}
