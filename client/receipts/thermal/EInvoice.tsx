import { QRCodeSVG } from 'qrcode.react';
import { isTestCode } from '../../../shared/einvoice';
import type { ReceiptData } from '../receiptData';
import { TEST_INVOICE } from '../testInvoice';

/** A long code is as wide as the narrow roll allows, or its squares are too small for worn thermal paper. */
const codePx = (code: string): number => (code.length < 300 ? 120 : 180);

/** The proof that the national billing system has the sale. */
export function EInvoice({ receipt }: { receipt: ReceiptData }) {
  const { jofotaraQr, jofotaraInvoiceNumber, jofotaraUuid } = receipt;
  if (!jofotaraQr) return null;
  if (isTestCode(jofotaraQr)) {
    return (
      <p className="tp-part tp-mid">
        <b>
          {TEST_INVOICE.ar}
          <br />
          <bdi>{TEST_INVOICE.en}</bdi>
        </b>
      </p>
    );
  }
  return (
    <section className="tp-part tp-mid">
      <QRCodeSVG value={jofotaraQr} size={codePx(jofotaraQr)} level="M" marginSize={0} />
      <p className="tp-68">فاتورة ضريبية معتمدة{'\u00a0'}— نظام الفوترة الوطني</p>
      {jofotaraInvoiceNumber && (
        <p className="tp-68" dir="rtl">
          رقم الفاتورة: <bdi dir="ltr">{jofotaraInvoiceNumber}</bdi>
        </p>
      )}
      {jofotaraUuid && (
        <p className="tp-55 tp-uuid">
          <bdi dir="ltr">{jofotaraUuid}</bdi>
        </p>
      )}
    </section>
  );
}
