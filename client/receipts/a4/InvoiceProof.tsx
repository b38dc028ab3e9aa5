import { QRCodeSVG } from 'qrcode.react';
import { isTestCode } from '../../../shared/einvoice';
import { bilingual } from '../bilingual';
import type { ReceiptData } from '../receiptData';
import { TEST_INVOICE } from '../testInvoice';

/** Whoever gets the invoice can check with the national billing system that it is a real one. */
export function InvoiceProof({ receipt }: { receipt: ReceiptData }) {
  const { jofotaraQr, jofotaraInvoiceNumber, jofotaraUuid } = receipt;
  if (!jofotaraQr) return null;
  if (isTestCode(jofotaraQr)) {
    return (
      <section className="a4-einv">
        <p className="a4-certified">
          <b>{bilingual(TEST_INVOICE.ar, TEST_INVOICE.en)}</b>
        </p>
      </section>
    );
  }
  return (
    <section className="a4-einv">
      <div className="a4-qr">
        <QRCodeSVG value={jofotaraQr} size={130} level="M" marginSize={0} />
      </div>
      <div>
        <p className="a4-certified">
          <b>فاتورة ضريبية معتمدة — نظام الفوترة الإلكترونية الوطني (JoFotara)</b>
        </p>
        <p>
          <bdi dir="ltr">Certified tax invoice — Jordan national e-invoicing system</bdi>
        </p>
        {jofotaraInvoiceNumber && (
          <p>
            {bilingual('رقم الفاتورة', 'Invoice No.')}: <b dir="ltr">{jofotaraInvoiceNumber}</b>
          </p>
        )}
        {jofotaraUuid && (
          <p className="tp-uuid">
            {bilingual('المعرّف', 'UUID')}: <bdi dir="ltr">{jofotaraUuid}</bdi>
          </p>
        )}
        <p>امسح الرمز للتحقق من الفاتورة · Scan to verify this invoice</p>
      </div>
    </section>
  );
}
