import type { FloorTable } from '../../../shared/tables';

/** The table whose sheet is open, as it was when it opened. A bill without a table has one too. */
export type SelectedTable = {
  id: string;
  name: string;
  zone?: string | null;
  orderId: string;
  /** Shown until the bill is loaded. */
  total: number;
  /** The settle dialog opens with the sheet. */
  settle?: boolean;
};

/** A free table has no sheet. */
export const selectionOf = ({ id, name, zone, order }: FloorTable): SelectedTable | null =>
  order && { id, name, zone, orderId: order.id, total: order.total };
