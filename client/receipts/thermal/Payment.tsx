import { amount, plus, restOf } from '../figures';
import type { ReceiptData } from '../receiptData';
import { Row, Sum } from './rows';
import type { ReceiptWords } from './words';

export function Payment({ receipt, words }: { receipt: ReceiptData; words: ReceiptWords }) {
  const { cashReceived = 0, paidBefore = 0, tip = 0, loyaltyPointsEarned = 0 } = receipt;
  const rest = restOf(receipt);
  return (
    <>
      <Row label={words.payment} value={receipt.paymentMethod || 'Cash'} />
      {paidBefore > 0 && <Sum label={words.paid} value={amount(paidBefore)} />}
      {tip > 0 && <Sum label={words.tip} value={plus(tip)} />}
      {rest && <Sum label={words[rest.label]} value={amount(rest.value)} />}
      {cashReceived > 0 && (
        <>
          <Sum label={words.paid} value={amount(cashReceived)} />
          <Sum
            label={words.change}
            value={amount(Math.max(0, cashReceived - (rest?.value ?? receipt.finalTotal)))}
          />
        </>
      )}
      {loyaltyPointsEarned > 0 && <Row label={words.pointsEarned} value={`+${loyaltyPointsEarned}`} ltr />}
    </>
  );
}
