import type { ReceiptData } from '../receiptData';
import { Row } from './rows';

/** What a meal took off the customer's plan, and what is left. */
export function MealPlan({ receipt }: { receipt: ReceiptData }) {
  if (!receipt.subscriberName) return null;
  return (
    <section className="tp-part" dir="rtl">
      <p className="tp-mid tp-82">🔖 اشتراك</p>
      <Row label="المشترك" value={receipt.subscriberName} />
      <Row label="الباقة" value={receipt.planName} />
      <Row label="ينتهي" value={receipt.subscriptionEndDate} ltr />
      {receipt.subscriptionMeals?.map(({ meal_label, deducted, remaining }) => (
        <Row
          key={meal_label}
          label={`خصم ${meal_label}`}
          value={<Meals taken={deducted} left={remaining} />}
        />
      ))}
    </section>
  );
}

const Meals = ({ taken, left }: { taken: number; left: number }) => (
  <>
    <bdi dir="ltr">−{taken}</bdi> (متبقٍ {left})
  </>
);
