import type { OrderLine } from '../../../shared/orders/lines';

/** An order as the lists give it, with what a return needs. */
export type ReturnableOrder = {
  id: string;
  order_seq?: number | null;
  total: number;
  payment_method?: string | null;
  payment_status: string | null;
  tax_rate?: number | null;
  items: OrderLine[];
};

export type FoundOrder = ReturnableOrder & {
  date: string;
  cashier_name?: string | null;
  status: string;
  /** Money that has gone back already. */
  refunded: number;
};
