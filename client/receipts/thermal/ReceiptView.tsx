import type { ReceiptData } from '../receiptData';
import { EInvoice } from './EInvoice';
import { Farewell } from './Farewell';
import { Items } from './Items';
import { MealPlan } from './MealPlan';
import { OrderRows } from './OrderRows';
import { Payment } from './Payment';
import { ShopHead } from './ShopHead';
import { ThermalSheet } from './ThermalSheet';
import { Totals } from './Totals';
import { CLASSIC_WORDS as words } from './words';

/** The receipt of the paper roll, as every shop has it that has not designed its own. */
export function ReceiptView({ receipt }: { receipt: ReceiptData }) {
  return (
    <ThermalSheet receipt={receipt}>
      <ShopHead receipt={receipt} />
      <section>
        <OrderRows receipt={receipt} words={words} />
      </section>
      <Items receipt={receipt} words={words} />
      <section className="tp-sums">
        <Totals receipt={receipt} words={words} />
        <Payment receipt={receipt} words={words} />
      </section>
      <MealPlan receipt={receipt} />
      <EInvoice receipt={receipt} />
      <Farewell receipt={receipt} />
    </ThermalSheet>
  );
}
