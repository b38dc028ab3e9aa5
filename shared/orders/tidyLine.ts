import { isPlausible } from '../money/fils';

type Fields = Record<string, unknown>;

const words = (list: string) => list.trim().split(/\s+/);

/** What a line and its options hold one value of. */
const SINGLE_VALUES = words(`
  id name category note image manualPrice tax_exempt price_includes_tax round_id course fired fired_at
  option_id option_name group_name product_id product_name product_category weighedUnit size temperature`);
/** The same for what is calculated with, whether it came as a number or as its text. */
const FIGURES = words('price basePrice unit_factor recipe_factor cost tax_rate alloc_price');

/**
 * A line that somebody sent, with its options, without what makes no sense there: the till and every receipt and
 * report of the order would stumble over it.
 */
export function tidyLine(line: Fields): Fields {
  const tidy = withoutNonsense(line);
  const { modifiers, variant } = tidy;
  if (!modifiers && !variant) return tidy;
  const options = Array.isArray(modifiers) ? modifiers : [];
  return Object.assign(
    {},
    tidy,
    modifiers ? { modifiers: options.map(option => withoutNonsense(fieldsOf(option))) } : null,
    variant ? { variant: withoutNonsense(fieldsOf(variant)) } : null,
  );
}

function withoutNonsense(record: Fields): Fields {
  const senseless = [
    ...SINGLE_VALUES.filter(name => isSenseless(record[name])),
    ...FIGURES.filter(name => isSenseless(record[name]) || isBeyondAnyShop(record[name])),
  ];
  const { value } = fieldsOf(record.lineDiscount);
  if (isSenseless(value) || isBeyondAnyShop(value)) senseless.push('lineDiscount');
  return senseless.length === 0
    ? record
    : Object.fromEntries(Object.entries(record).filter(([name]) => !senseless.includes(name)));
}

const fieldsOf = (value: unknown): Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as Fields) : {};

const isSenseless = (value: unknown) =>
  typeof value === 'number' ? !isPlausible(value) : typeof value === 'object' && value !== null;

function isBeyondAnyShop(value: unknown): boolean {
  const figure = typeof value === 'string' || typeof value === 'number' ? Number(value) : 0;
  return !Number.isNaN(figure) && !isPlausible(figure);
}
