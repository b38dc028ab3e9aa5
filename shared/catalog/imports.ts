/** `row` is the place in the request's list, from 1. */
export type RowError = { row: number; reason: string };

export type ImportSummary = {
  added: number;
  updated: number;
  unchanged: number;
  skippedDuplicates: number;
  errors: RowError[];
};

export type RecipeImportSummary = {
  productsLinked: number;
  ingredientsCreated: number;
  linksCreated: number;
  skipped: number;
  errors: RowError[];
};
