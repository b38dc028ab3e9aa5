import type { ReactNode } from 'react';
import { formatOrderRef } from '../../../shared/orders/reference';
import { receiptDate } from '../figures';
import type { ReceiptData } from '../receiptData';
import { EInvoice } from '../thermal/EInvoice';
import { FooterImage, Thanks } from '../thermal/Farewell';
import { Items } from '../thermal/Items';
import { MealPlan } from '../thermal/MealPlan';
import { CustomerRows } from '../thermal/OrderRows';
import { Payment } from '../thermal/Payment';
import { ReceiptOrnament, Row } from '../thermal/rows';
import { ShopLogo, ShopName } from '../thermal/ShopHead';
import { Totals } from '../thermal/Totals';
import type { ReceiptWords } from '../thermal/words';
import type { BlockId } from './blocks';
import type { ReceiptLayout } from './layout';

type Facts = { receipt: ReceiptData; layout: ReceiptLayout; words: ReceiptWords };

/** What each block prints of a sale. One that has nothing to say leaves no gap either. */
export const drawBlock: Record<BlockId, (facts: Facts) => ReactNode> = {
  logo: ({ receipt }) => receipt.businessLogo && <ShopLogo receipt={receipt} />,
  businessName: ({ receipt }) => <ShopName receipt={receipt} />,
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
  date: ({ receipt, layout }) => (
    <p className={layout.ornaments ? 'tp-date' : 'tp-82'}>
      <bdi dir="ltr">{receiptDate(receipt.date)}</bdi>
    </p>
  ),
  orderRef: ({ receipt, words }) => (
    <Row label={words.order} value={formatOrderRef(receipt.orderSeq, receipt.orderId)} />
  ),
  cashier: ({ receipt, words }) => <Row label={words.cashier} value={receipt.cashierName || 'Cashier'} />,
  customer: ({ receipt, words }) =>
    (receipt.customerName || receipt.customerPhone || receipt.deliveryAddress || receipt.dueLabel) && (
      <CustomerRows receipt={receipt} words={words} />
    ),
  orderType: ({ receipt, words }) =>
    receipt.orderTypeLabel && <Row label={words.type} value={receipt.orderTypeLabel} />,
  channel: ({ receipt, words }) =>
    receipt.channelName && <Row label={words.channel} value={receipt.channelName} />,
  table: ({ receipt, words }) => receipt.tableName && <Row label={words.table} value={receipt.tableName} />,
  items: ({ receipt, layout, words }) => (
    <Items receipt={receipt} words={words} header={layout.density === 'normal'} style={layout.itemStyle} />
  ),
  totals: ({ receipt, words }) => (
    <section className="tp-sums">
      <Totals receipt={receipt} words={words} />
    </section>
  ),
  payment: ({ receipt, words }) => <Payment receipt={receipt} words={words} />,
  subscription: ({ receipt }) => receipt.subscriberName && <MealPlan receipt={receipt} />,
  jofotara: ({ receipt }) => receipt.jofotaraQr && <EInvoice receipt={receipt} />,
  footerText: facts => <FooterText {...facts} />,
  footerImage: ({ receipt }) =>
    receipt.footerImage && !receipt.jofotaraQr && <FooterImage receipt={receipt} />,
};

function FooterText({ receipt, layout: { ornaments, labels, density } }: Facts) {
  return (
    <>
      {ornaments && <ReceiptOrnament />}
      <Thanks receipt={receipt} labels={labels} />
      {ornaments && density === 'normal' && <p className="tp-68">✦</p>}
    </>
  );
}
