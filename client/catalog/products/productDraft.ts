import type { CostedProduct } from '../../../shared/catalog/products';
import type { SalesChannel } from '../../../shared/money/salesChannels';
import { moneyText, numberText, readNumber } from '../../ui/typed';

export type ProductValues = ReturnType<typeof valuesOf>;

/** `channels` are those that the form shows a price for: none when it shows one price. */
export type ProductSetting = {
  supermarket: boolean;
  inBranch: boolean;
  isNew: boolean;
  channels: SalesChannel[];
};

export const defaultChannelId = (channels: SalesChannel[]): string =>
  (channels.find(({ is_default }) => is_default) ?? channels[0])?.id ?? '';

export function valuesOf(product: CostedProduct | undefined, category: string, channels: SalesChannel[]) {
  const main = defaultChannelId(channels);
  const priceOn = (id: string) => product?.prices?.[id] ?? (id === main ? product?.price : null);
  return {
    name: product?.name ?? '',
    description: product?.description ?? '',
    price: moneyText(product?.price),
    prices: Object.fromEntries(channels.map(({ id }) => [id, moneyText(priceOn(id))])),
    category,
    image: product?.image ?? '',
    barcode: product?.barcode ?? '',
    low_stock_threshold: numberText(product?.low_stock_threshold),
    case_size: numberText(product?.case_size),
    case_price: moneyText(product?.case_price),
    case_barcode: product?.case_barcode ?? '',
    cost: '',
    opening_quantity: '',
    tax_exempt: Boolean(product?.tax_exempt),
    tax_rate: numberText(product?.tax_rate),
    dish_cost: moneyText(product?.cost || null),
  };
}

export function productBody(
  id: string,
  values: ProductValues,
  { supermarket, inBranch, isNew, channels }: ProductSetting,
) {
  const { name, description, category, image } = values;
  const byChannel = channels.length > 0;
  return {
    id,
    name,
    description,
    category,
    image,
    price: readNumber(byChannel ? values.prices[defaultChannelId(channels)] : values.price) ?? 0,
    // An empty field is null, which takes that channel's own price away.
    ...(byChannel && {
      prices: Object.fromEntries(
        Object.entries(values.prices).map(([channel, text]) => [channel, readNumber(text)]),
      ),
    }),
    ...(supermarket && shelfFields(values, isNew)),
    ...(!supermarket && !inBranch && { dish_cost: readNumber(values.dish_cost) ?? 0 }),
  };
}

function shelfFields(values: ProductValues, isNew: boolean) {
  const barcode = values.barcode.trim();
  return {
    barcode,
    case_barcode: values.case_barcode.trim(),
    low_stock_threshold: readNumber(values.low_stock_threshold) ?? '',
    case_size: readNumber(values.case_size) ?? '',
    case_price: readNumber(values.case_price) ?? '',
    tax_exempt: Number(values.tax_exempt),
    tax_rate: readNumber(values.tax_rate),
    ...(isNew && {
      auto_barcode: barcode === '' || undefined,
      cost: readNumber(values.cost) || undefined,
      opening_quantity: readNumber(values.opening_quantity) || undefined,
    }),
  };
}
