import { HALF_FILS } from '../../../shared/money/fils';
import { formatRatePercent } from '../../../shared/money/labels';
import { amount, minus, plus } from '../figures';
import type { ReceiptData } from '../receiptData';
import { Sum } from './rows';
import type { ReceiptWords } from './words';

type Props = { receipt: ReceiptData; words: ReceiptWords };

/** From the lines to what the customer pays. */
export function Totals({ receipt, words }: Props) {
  const { discountAmount = 0, promoDiscount = 0, loyaltyDiscount = 0, serviceChargeAmount = 0 } = receipt;
  const { taxOnTop = 0 } = receipt;
  const points = receipt.loyaltyPointsUsed ? `${words.points} (${receipt.loyaltyPointsUsed})` : words.points;
  return (
    <>
      <Sum label={words.subtotal} value={amount(receipt.total)} />
      {discountAmount > 0 && <Sum label={words.discount} value={minus(discountAmount)} />}
      {promoDiscount > 0 && <Sum label={words.offers} value={minus(promoDiscount)} />}
      {loyaltyDiscount > 0 && <Sum label={points} value={minus(loyaltyDiscount)} />}
      {serviceChargeAmount > 0 && (
        <Sum label={receipt.serviceChargeName?.trim() || words.service} value={plus(serviceChargeAmount)} />
      )}
      {/* A tax on top is a step towards the total; a tax inside the prices is a part of it. */}
      {!receipt.taxIncluded && <TaxRows receipt={receipt} words={words} />}
      {taxOnTop > HALF_FILS && <Sum label={receipt.taxName ?? 'Tax'} value={plus(taxOnTop)} />}
      <div className="tp-total">
        <span>{words.total}</span>
        <bdi dir="ltr">{amount(receipt.finalTotal)} JOD</bdi>
      </div>
      {receipt.taxIncluded && <TaxRows receipt={receipt} words={words} />}
    </>
  );
}

function TaxRows({ receipt, words }: Props) {
  const { tax, taxName = 'Tax', taxIncluded, taxableAmount, exemptAmount = 0, taxBreakdown = [] } = receipt;
  if (!(tax > 0)) return null;
  return (
    <>
      {exemptAmount > HALF_FILS && (
        <>
          <Sum small label={words.taxable} value={amount(taxableAmount)} />
          <Sum small label={words.exempt} value={amount(exemptAmount)} />
        </>
      )}
      {taxBreakdown.length > 1 &&
        taxBreakdown.map(({ rate, base, tax }) => (
          <Sum
            small
            ltr
            key={rate}
            label={`${formatRatePercent(rate)} × ${amount(base)}`}
            value={amount(tax)}
          />
        ))}
      <Sum
        small={taxIncluded}
        label={taxIncluded ? words.includedTax.replaceAll('{tax}', () => taxName) : taxName}
        value={amount(tax)}
      />
    </>
  );
}
