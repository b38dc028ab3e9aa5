/** `GET /api/web/adjustments/reasons` */
export type AdjustmentReasonSets = {
  /** What a person may put on a document. */
  reasons: readonly string[];
  /** The goods are gone. */
  loss: readonly string[];
  /** The books were wrong and are now right. */
  neutral: readonly string[];
};

export type AdjustmentDocument = {
  id: string;
  branch_id: string;
  ref_no: string;
  reason: string;
  note: string;
  created_at: string;
  total_value: number;
  /** `cancelled` once reversed. */
  status: string;
};

export type AdjustmentEntry = {
  id: string;
  branch_id: string;
  inventory_id: string;
  name: string;
  reason: string;
  /** In the item's base unit; negative takes stock out. */
  delta: number;
  unit: string;
  value_estimate: number;
  note: string;
  created_at: string;
};

export type AdjustmentLine = { inventory_id: string; delta: number };

/** `GET /api/web/adjustments`, `GET /api/web/adjustments/documents` */
export type AdjustmentList = { adjustments: AdjustmentEntry[] };
export type AdjustmentDocuments = { documents: AdjustmentDocument[] };

/** `POST /api/web/adjustments` */
export type AdjustmentRequest = { reason: string; note: string; lines: AdjustmentLine[] };
export type AdjustmentReply = { id: string; lines: number; total_value: number };

export type LostItem = { inventory_id: string; name: string; qty: number; value_estimate: number };

/** `GET /api/web/adjustments/shrinkage` */
export type ShrinkageReply = {
  /** Several rows may share a location and a reason. */
  rows: { branch_id?: string | null; reason: string; value_estimate: number }[];
  total_value: number;
  scope: { all: boolean };
  /** Only when asked for; the largest loss first. */
  items?: LostItem[];
};
