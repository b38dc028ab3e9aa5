/** An option as the stock reads it. The last four fields are written when a combo is split over its parts. */
export type StockOption = {
  option_id?: string | number | null;
  price?: number | null;
  product_id?: string | null;
  product_name?: string;
  product_category?: string;
  alloc_price?: number | null;
};

/** What the stock reads of an order line, and what it freezes onto it when the line is sold. */
export type StockLine = {
  id?: string | number | null;
  price?: number;
  quantity?: number;
  modifiers?: StockOption[] | null;
  /** The cashier typed the price; `basePrice` is what they typed. */
  manualPrice?: boolean | number | null;
  basePrice?: number | null;
  /** Base units in one sold unit, on a line sold by the carton. */
  unit_factor?: number | null;
  /** How much of the recipe a typed price stands for. */
  recipe_factor?: number | null;
  /** The cost of one sold unit. */
  cost?: number | null;
};

export type StockLines = StockLine[] | null | undefined;

export const productIdOf = ({ id }: StockLine) => (id ? String(id) : '');
export const optionIdOf = ({ option_id }: StockOption) => (option_id ? String(option_id) : '');

/** Stored baskets are JSON: what should be a list may be anything. */
export const linesOf = (lines: StockLines): StockLine[] => (Array.isArray(lines) ? lines : []);
export const optionsOf = ({ modifiers }: StockLine): StockOption[] =>
  Array.isArray(modifiers) ? modifiers : [];

/** A factor that is missing or makes no sense leaves the recipe as it is. */
const factorOf = (factor: number | null | undefined) => (Number(factor) > 0 ? Number(factor) : 1);

/** Base units of the recipe in one sold unit. */
export const recipeShareOf = (line: StockLine) => factorOf(line.unit_factor) * factorOf(line.recipe_factor);
