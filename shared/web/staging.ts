export const STAGED_TEXTS = ['name', 'unit', 'category', 'barcode'] as const;
export const STAGED_FIGURES = [
  'min_level',
  'par_level',
  'opening_qty',
  'opening_cost',
  'sale_price',
] as const;
type StagedFigure = (typeof STAGED_FIGURES)[number];

/** Reads each figure with the same function. */
export const readStagedFigures = <Value>(read: (figure: StagedFigure) => Value) =>
  Object.fromEntries(STAGED_FIGURES.map(figure => [figure, read(figure)])) as Record<StagedFigure, Value>;

/** What the owner says of a product or material to come. A figure that was not given is null. */
export type StagedFields = Record<(typeof STAGED_TEXTS)[number], string> &
  Record<StagedFigure, number | null>;

export type StagingImportResult = { id: string; result: 'created' | 'existed' };

/** A row that waits in the cloud, and touches no stock until it is imported. */
export type StagedItem = StagedFields & {
  id: string;
  status: 'staged' | 'imported';
  import_result: StagingImportResult['result'] | null;
  imported_at: string | null;
};

export type StagingList = { items: StagedItem[] };

/** `POST /api/web/items-staging`. `duplicates`: the names of the rows that were skipped. */
export type StagingReply = { created: number; duplicates: string[] };

/** `POST /api/web/items-staging` */
export type StagingRequest = { items: Partial<StagedFields>[] };

/** `POST /api/web/items-staging/mark-imported` */
export type ImportedRequest = { results: StagingImportResult[] };
