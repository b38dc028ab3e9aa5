/** An option group of a product, in the order in which the groups were attached. */
export type ModifierGroup = {
  id: string;
  name: string;
  /** A "variable" group has no options: the cashier types the price. */
  group_type: 'choice' | 'quick' | 'addon' | 'custom' | 'variable';
  required: 0 | 1;
  /** Whether putting the product into the cart asks for the options. */
  prompt_on_add?: 0 | 1 | null;
  recipe_scale_by_price: 0 | 1;
  options: ModifierOption[];
  /** Of a "custom" group. */
  tabs?: ModifierTab[];
};

export type ModifierTab = {
  id: string;
  name: string;
  group_type: 'quick' | 'addon';
  options: ModifierOption[];
};

export type ModifierOption = {
  id: string;
  name: string;
  price: number;
  /** The product that the option adds, as a part of a combo. */
  product_id?: string | null;
  product_name?: string | null;
  product_category?: string | null;
};

/** Products without such a group go straight into the cart; their options can be picked on the line. */
export const groupsNeedPrompt = (groups: ModifierGroup[]): boolean =>
  groups.some(({ group_type, required, prompt_on_add }) =>
    Boolean(group_type === 'variable' || required || (prompt_on_add ?? 1)),
  );
