import { receiptDate } from '../figures';
import type { ReceiptData } from '../receiptData';
import type { ReceiptLines } from './OrderRows';
import { ReceiptOrnament } from './rows';
import { CLASSIC_WORDS } from './words';

/** Where the shop is and who it is for the tax office. */
export const shopLines = {
  branch: ({ receipt }) => receipt.branchName && <p className="tp-82">{receipt.branchName}</p>,
  address: ({ receipt }) => receipt.businessAddress && <p className="tp-75">{receipt.businessAddress}</p>,
  phone: ({ receipt }) =>
    receipt.businessPhone && (
      <p className="tp-75">
        <bdi dir="ltr">{receipt.businessPhone}</bdi>
      </p>
    ),
  sellerTin: ({ receipt, words }) =>
    receipt.sellerTin && (
      <p className="tp-75">
        <bdi>{`${words.sellerTin}: ${receipt.sellerTin}`}</bdi>
      </p>
    ),
} satisfies ReceiptLines;

export function ShopHead({ receipt }: { receipt: ReceiptData }) {
  const facts = { receipt, words: CLASSIC_WORDS };
  return (
    <header className="tp-mid">
      <ShopLogo receipt={receipt} />
      <ShopName receipt={receipt} />
      {shopLines.branch(facts)}
      <ReceiptOrnament />
      {shopLines.address(facts)}
      {shopLines.phone(facts)}
      {shopLines.sellerTin(facts)}
      <p className="tp-date">
        <bdi dir="ltr">{receiptDate(receipt.date)}</bdi>
      </p>
    </header>
  );
}

export function ShopName({ receipt: { businessName = '' } }: { receipt: ReceiptData }) {
  return (
    <h1 className="tp-shop" dir="auto" lang={/\p{Script=Arabic}/u.test(businessName) ? 'ar' : 'en'}>
      {businessName || 'My Business'}
    </h1>
  );
}

/** The largest a logo gets, in millimetres; its proportions stay. */
const RECEIPT_LOGO_BOXES = {
  small: { width: 28, height: 14 },
  medium: { width: 40, height: 22 },
  large: { width: 54, height: 34 },
};

export function ShopLogo({ receipt: { businessLogo, logoSize = 'medium' } }: { receipt: ReceiptData }) {
  if (!businessLogo) return null;
  const { width, height } = RECEIPT_LOGO_BOXES[logoSize];
  const box = { maxWidth: `${width}mm`, maxHeight: `${height}mm` };
  return <img className="tp-logo" style={box} src={businessLogo} alt="" />;
}
