import { receiptDate } from '../figures';
import type { ReceiptData } from '../receiptData';
import { RECEIPT_LOGO_BOXES } from '../typography';
import { ReceiptOrnament } from './rows';
import { CLASSIC_WORDS } from './words';

export function ShopHead({ receipt }: { receipt: ReceiptData }) {
  const { branchName, businessAddress, businessPhone, sellerTin } = receipt;
  return (
    <header className="tp-mid">
      <ShopLogo receipt={receipt} />
      <ShopName receipt={receipt} />
      {branchName && <p className="tp-82">{branchName}</p>}
      <ReceiptOrnament />
      {businessAddress && <p className="tp-75">{businessAddress}</p>}
      {businessPhone && (
        <p className="tp-75">
          <bdi dir="ltr">{businessPhone}</bdi>
        </p>
      )}
      {sellerTin && (
        <p className="tp-75">
          <bdi>{`${CLASSIC_WORDS.sellerTin}: ${sellerTin}`}</bdi>
        </p>
      )}
      <p className="tp-date">
        <bdi dir="ltr">{receiptDate(receipt.date)}</bdi>
      </p>
    </header>
  );
}

export const ShopName = ({ receipt }: { receipt: ReceiptData }) => (
  <h1 className="tp-shop" dir="auto">
    {receipt.businessName || 'My Business'}
  </h1>
);

export function ShopLogo({ receipt: { businessLogo, logoSize = 'medium' } }: { receipt: ReceiptData }) {
  if (!businessLogo) return null;
  const { width, height } = RECEIPT_LOGO_BOXES[logoSize];
  const box = { maxWidth: `${width}mm`, maxHeight: `${height}mm` };
  return <img className="tp-logo" style={box} src={businessLogo} alt="" />;
}
