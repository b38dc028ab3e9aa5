import { numberOf, sumOf } from '../../shared/money/fils';
import { lineRateOf, type MoneyLine, unitNetOf } from '../../shared/money/lines';

/** By the seller's registration with the tax authority. */
const INVOICE_TYPE_CONFIG = new Map([
  ['income', { code: '011', taxed: false }],
  ['general', { code: '012', taxed: true }],
  ['special', { code: '013', taxed: true }],
]);

export const invoiceTypeOf = (key: string) =>
  INVOICE_TYPE_CONFIG.get(key) ?? INVOICE_TYPE_CONFIG.get('income')!;

export type InvoiceLine = MoneyLine & { name?: string };

export type DeclaredLine = {
  name?: string;
  quantity: number;
  /** Before tax and before any discount. */
  unitPrice: number;
  discount: number;
  net: number;
  /** As a fraction; 0 on a line that bears no tax. */
  rate: number;
  tax: number;
};

/** Nothing here is rounded: the document writes nine decimals. */
export type InvoiceTotals = {
  lines: DeclaredLine[];
  /** The lines before tax and before any discount. */
  lineSubtotal: number;
  discountTotal: number;
  taxAmount: number;
};

/**
 * Takes what was paid apart into net, discount and tax. Whatever separates it from the lines' own sum is spread
 * over all lines alike: a lower payable is declared as a discount, a higher one (a service charge) raises the
 * unit prices, since the document has no place for a surcharge.
 */
export function computeTotals(
  lines: InvoiceLine[],
  payable: number,
  invoiceType: string,
  ratePct: number,
): InvoiceTotals {
  const shopRate = invoiceTypeOf(invoiceType).taxed ? numberOf(ratePct) : 0;
  const sold = lines.map(line => ({
    name: line.name,
    quantity: numberOf(line.quantity),
    unitPrice: unitNetOf(line, shopRate),
    rate: lineRateOf(line, shopRate) / 100,
  }));
  const withTax = sumOf(sold.map(({ unitPrice, quantity, rate }) => unitPrice * quantity * (1 + rate)));
  const factor = withTax > 0 ? payable / withTax : 1;

  const declared = sold.map(line => {
    const unitPrice = line.unitPrice * Math.max(1, factor);
    const gross = unitPrice * line.quantity;
    const discount = gross * Math.max(0, 1 - factor);
    const net = Math.max(0, gross - discount);
    return { ...line, unitPrice, discount, net, tax: net * line.rate };
  });
  return {
    lines: declared,
    lineSubtotal: sumOf(declared.map(({ unitPrice, quantity }) => unitPrice * quantity)),
    discountTotal: sumOf(declared.map(({ discount }) => discount)),
    taxAmount: sumOf(declared.map(({ tax }) => tax)),
  };
}
