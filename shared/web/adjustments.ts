export type AdjustmentReasonSets = {
  /** What a person may put on a document. */
  reasons: string[];
  /** The goods are gone. */
  loss: string[];
  /** The books were wrong and are now right. */
  neutral: string[];
};

export type AdjustmentDocument = {
  id: string;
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

export type RecordedAdjustment = { id: string; lines: number; total_value: number };

export type LostItem = { inventory_id: string; name: string; qty: number; value_estimate: number };

export type ShrinkageReply = {
  /** Several rows may share a location and a reason. */
  rows: { branch_id?: string | null; reason: string; value_estimate: number }[];
  total_value: number;
  scope: { all: boolean };
  /** Only when asked for; the largest loss first. */
  items?: LostItem[];
};
