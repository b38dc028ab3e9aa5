type FormerSale = {
  clientOrderId?: string;
  /** Under which something was sent of which nobody knew. */
  unheardId?: string;
  activeTable?: {
    orderId: string | null;
    existingTotal?: number;
    waiterName?: string;
    customerName?: string;
    billPrinted?: boolean;
  } | null;
  sentLines?: unknown[];
};

/** Reads a sale that a page has left before the update. Its table's bill is read again, but not while a round is locked. */
export function inPresentShape(_: string, value: FormerSale | null) {
  if (value?.unheardId === undefined) return value;
  const { unheardId, sentLines: items = [], ...sale } = value;
  const { orderId: id, existingTotal: total, waiterName, customerName, billPrinted } = sale.activeTable ?? {};
  const told = { waiter_name: waiterName, customer_name: customerName, bill_printed_at: billPrinted };
  return {
    ...sale,
    unheard: unheardId === sale.clientOrderId ? ['sale'] : [],
    bill: id ? { id, items, total, ...told } : null,
  };
}
