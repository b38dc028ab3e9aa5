import { r3 } from '../../shared/money/fils';
import { taxInclusiveTotal } from '../../shared/money/tax';
import type { Option, Product } from './menu';

export const TAX_RATE = 8;

/** One product in a cart, in the form in which the till sends it. */
export function lineOf(product: Product, quantity = 1, options: Option[] = []) {
  const { id, name, category, barcode } = product;
  return {
    id,
    name,
    category,
    barcode,
    tax_exempt: 0,
    tax_rate: null,
    image: '',
    listPrice: product.price,
    basePrice: product.price,
    price: r3(options.reduce((sum, { price }) => sum + price, product.price)),
    cartKey: [id, ...options.map(option => option.id)].join('_'),
    quantity,
    ...(options.length > 0 && { modifiers: options.map(modifierOf) }),
  };
}

const modifierOf = ({ id, groupId, groupName, name, price }: Option) => ({
  group_id: groupId,
  group_name: groupName,
  group_type: 'choice',
  option_id: id,
  option_name: name,
  price,
});

export type Line = ReturnType<typeof lineOf>;

export const totalOf = (lines: Line[]): number => taxInclusiveTotal(lines, { ratePct: TAX_RATE });
