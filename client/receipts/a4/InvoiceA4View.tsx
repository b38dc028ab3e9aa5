import '../../ui/css/paper/receipt.css';
import '../../ui/css/paper/invoice.css';
import type { ReceiptData } from '../receiptData';
import { InvoiceEnd } from './InvoiceEnd';
import { InvoiceFacts } from './InvoiceFacts';
import { InvoiceHead } from './InvoiceHead';
import { InvoiceLines } from './InvoiceLines';
import { InvoiceProof } from './InvoiceProof';

/** The receipt of an office printer: a full page, a tax invoice once the national billing system has it. */
export const InvoiceA4View = ({ receipt }: { receipt: ReceiptData }) => (
  <article className="print-receipt invoice-a4" dir="rtl">
    <style>{'@page { size: A4; margin: 15mm; }'}</style>
    <InvoiceHead receipt={receipt} />
    <InvoiceFacts receipt={receipt} />
    <InvoiceLines receipt={receipt} />
    <InvoiceEnd receipt={receipt} />
    <InvoiceProof receipt={receipt} />
    <Farewell receipt={receipt} />
  </article>
);

function Farewell({ receipt: { footerText, footerImage, jofotaraQr } }: { receipt: ReceiptData }) {
  return (
    <footer className="a4-foot">
      <p className="tp-own" dir="auto">
        {footerText?.trim() || 'شكراً لتعاملكم معنا · Thank you for your business'}
      </p>
      {footerImage && !jofotaraQr && <img className="a4-footer-image" src={footerImage} alt="" />}
    </footer>
  );
}
