import type { DoneReply } from '../replies';
import type { Supplier } from './suppliers';

/** Goods that go back: those of an order's line, or others that the line describes. */
type ReturnedLineRequest = {
  quantity: number;
  po_line_id?: string;
  product_id?: string;
  inventory_id?: string;
  name?: string;
  unit?: string;
  unit_cost?: number;
};

/** `POST /api/purchase-returns` */
export type PurchaseReturnRequest = {
  po_id?: string;
  supplier_id?: string;
  credit_note_no: string;
  date: string;
  reason: string;
  cashier_name: string;
  lines: ReturnedLineRequest[];
  /** The supplier has paid for the goods, so no credit is left on the account. */
  paid_back?: boolean;
  client_tx_id: string;
};

export type PurchaseReturnReply = DoneReply & {
  id: string;
  subtotal: number;
  tax_total: number;
  total: number;
  supplier: Supplier;
  duplicate?: true;
};

export type PurchaseReturn = {
  id: string;
  po_id: string;
  supplier_id: string;
  /** Null when the supplier is gone. */
  supplier_name: string | null;
  credit_note_no: string;
  date: string;
  reason: string;
  subtotal: number;
  tax_total: number;
  total: number;
  created_by: string;
  created_at: string;
};
