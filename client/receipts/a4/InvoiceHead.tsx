import { isTestCode } from '../../../shared/einvoice';
import { formatOrderRef } from '../../../shared/orders/reference';
import { bilingual } from '../bilingual';
import { ReceiptStamp } from '../ReceiptStamp';
import type { ReceiptData } from '../receiptData';
import { TEST_INVOICE } from '../testInvoice';

const TITLES = {
  plain: { ar: 'فاتورة', en: 'Invoice' },
  filed: { ar: 'فاتورة ضريبية', en: 'Tax Invoice' },
  test: TEST_INVOICE,
};

export function InvoiceHead({ receipt }: { receipt: ReceiptData }) {
  const { branchName, businessAddress, businessPhone, sellerTin, jofotaraQr, jofotaraInvoiceNumber } =
    receipt;
  const isTest = isTestCode(jofotaraQr);
  const title = TITLES[isTest ? 'test' : jofotaraQr ? 'filed' : 'plain'];
  return (
    <header className="a4-head">
      <div className="a4-shop">
        {receipt.businessLogo && <img className="a4-logo" src={receipt.businessLogo} alt="" />}
        <div>
          <h1 dir="auto">{receipt.businessName || 'My Business'}</h1>
          {branchName && <p className="a4-branch">{branchName}</p>}
          {businessAddress && <p>{businessAddress}</p>}
          {businessPhone && (
            <p>
              {bilingual('هاتف', 'Tel')}: <bdi dir="ltr">{businessPhone}</bdi>
            </p>
          )}
          {sellerTin && (
            <p className="a4-tin">
              <b>
                {bilingual('الرقم الضريبي', 'TIN')}: <bdi dir="ltr">{sellerTin}</bdi>
              </b>
            </p>
          )}
        </div>
      </div>
      <div className="a4-doc">
        <h2>{title.ar}</h2>
        <small>{title.en}</small>
        <ReceiptStamp undone={receipt.undone} />
        <p className="a4-no">
          رقم الطلب: <b dir="ltr">{formatOrderRef(receipt.orderSeq, receipt.orderId)}</b>
        </p>
        {jofotaraInvoiceNumber && !isTest && (
          <p className="a4-no">
            رقم الفاتورة الوطنية: <b dir="ltr">{jofotaraInvoiceNumber}</b>
          </p>
        )}
      </div>
    </header>
  );
}
