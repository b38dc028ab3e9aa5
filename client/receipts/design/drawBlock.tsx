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

/** What each block prints of a sale. They are called as plain functions: a block with nothing to say leaves no gap. */
export const drawBlock: Record<BlockId, (facts: Facts) => ReactNode> = {
  logo: ShopLogo,
  businessName: ShopName,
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
  payment: Payment,
  subscription: MealPlan,
  jofotara: EInvoice,
  footerText: FooterText,
  footerImage: FooterImage,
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
