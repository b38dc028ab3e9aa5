import type { ReceiptData } from '../receiptData';
import { ReceiptOrnament } from './rows';

export function Farewell({ receipt }: { receipt: ReceiptData }) {
  const text = receipt.footerText?.trim();
  return (
    <footer className="tp-mid">
      <ReceiptOrnament />
      {text ? (
        <p className="tp-82 tp-own" dir="auto">
          {text}
        </p>
      ) : (
        <>
          <p className="tp-82" dir="ltr">
            Thank you for your visit!
          </p>
          <p className="tp-68">شكراً لزيارتكم</p>
        </>
      )}
      <FooterImage receipt={receipt} />
      <p className="tp-68">✦</p>
    </footer>
  );
}

/** Gives way to the code of the tax invoice. */
export function FooterImage({ receipt: { footerImage, jofotaraQr } }: { receipt: ReceiptData }) {
  if (!footerImage || jofotaraQr) return null;
  return <img className="tp-footer-image" src={footerImage} alt="" />;
}
