/** A line of a product's or an option's recipe; `quantity` is in the item's own unit. */
export type RecipeLine = {
  inventory_id: string;
  name: string;
  unit: string;
  quantity: number;
  /** The cooked weight behind the quantity; only of products. */
  served_qty?: number | null;
  /** On hand of the item. */
  available: number;
};

/**
 * `PUT /api/products/:id/recipe`, `PUT /api/modifier-options/:id/recipe`: all of a recipe. A line with a cooked weight
 * gets its raw quantity from that.
 */
export type RecipeRequest = { lines: { inventory_id: string; quantity: number; served_qty?: number }[] };

/**
 * `POST /api/products/recipe/bulk-add-ingredient`. One ingredient, such as a cup, for the recipes of many products.
 */
export type SharedIngredientRequest = {
  product_ids: string[];
  inventory_id: string;
  quantity: number;
  /** What happens to a recipe that has it already. */
  mode: 'skip' | 'overwrite';
};
export type SharedIngredientReply = Record<'added' | 'updated' | 'skipped' | 'missing', number>;
