import type { ReactNode } from 'react';
import { receiptDate } from '../figures';
import { EInvoice } from '../thermal/EInvoice';
import { FooterImage, Thanks } from '../thermal/Farewell';
import { Items } from '../thermal/Items';
import { MealPlan } from '../thermal/MealPlan';
import { orderLines, type ReceiptFacts } from '../thermal/OrderRows';
import { Payment } from '../thermal/Payment';
import { ReceiptOrnament } from '../thermal/rows';
import { ShopLogo, ShopName, shopLines } from '../thermal/ShopHead';
import { Totals } from '../thermal/Totals';
import type { BlockId } from './blocks';
import type { ReceiptLayout } from './layout';

type Facts = ReceiptFacts & { layout: ReceiptLayout };

/** What each block prints of a sale. One that has nothing to say leaves no gap either. */
export const drawBlock: Record<BlockId, (facts: Facts) => ReactNode> = {
  logo: ({ receipt }) => receipt.businessLogo && <ShopLogo receipt={receipt} />,
  businessName: ({ receipt }) => <ShopName receipt={receipt} />,
  ...shopLines,
  date: ({ receipt, layout }) => (
    <p className={layout.ornaments ? 'tp-date' : 'tp-82'}>
      <bdi dir="ltr">{receiptDate(receipt.date)}</bdi>
    </p>
  ),
  ...orderLines,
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
