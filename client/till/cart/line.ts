import type { PricedProduct } from '../../../shared/money/prices';
import type { OrderLine } from '../../../shared/orders/lines';
import { lineText } from '../../app/shop/lineText';
import { type CartModifier, variantText } from '../../options/line';

export type Variant = { size?: string; temperature?: string };

/** The product it was made from, and how it is sold. Lines are never changed in place. */
export type CartLine = OrderLine & {
  /** Equal keys are one line. */
  cartKey: string;
  id: string;
  name: string;
  /** For one unit, options included. */
  price: number;
  /** For one unit before options: of the channel, the carton or the scale, or as the cashier typed it. */
  basePrice: number;
  /** The product's own price, for channels that have none. */
  listPrice?: number;
  prices?: PricedProduct['prices'];
  variant?: Variant;
  modifiers?: CartModifier[];
  weighed?: true;
  weighedUnit?: string;
  caseUnit?: true;
  quickItem?: true;
};

/** Its price follows the sales channel; every other line keeps the price it was put in with. */
export const isPricedByChannel = (line: CartLine): boolean =>
  !(line.manualPrice || line.caseUnit || line.weighed || line.quickItem);

/** The name with its size and temperature, as screens and receipts show it. */
export const lineTitle = ({ name, variant }: Pick<CartLine, 'name' | 'variant'>): string =>
  [lineText(name), variantText({ variant })].filter(Boolean).join(' · ');

export function cartLineKey(
  productId: string,
  variant?: Variant,
  options?: Pick<CartModifier, 'option_id'>[],
  typedPrice?: number,
): string {
  const optionIds = (options ?? []).map(({ option_id }) => String(option_id)).sort();
  const parts = [
    productId,
    variant?.size,
    variant?.temperature,
    optionIds.join('+'),
    typedPrice === undefined ? '' : `p${typedPrice.toFixed(3)}`,
  ];
  return parts.filter(Boolean).join('_');
}
