type FormerSale = {
  clientOrderId?: string;
  /** Under which something was sent of which nobody knew. */
  unheardId?: string;
  /** The same of a table's round; the sale also named what else was unheard. */
  roundLocked?: boolean;
  unheard?: string[];
  activeTable?: {
    orderId: string | null;
    existingTotal?: number;
    waiterName?: string;
    customerName?: string;
    billPrinted?: boolean;
  } | null;
  sentLines?: unknown[];
};

/** Reads a sale that a page has left before the update. */
export function inPresentShape(_: string, value: FormerSale | null) {
  if (value?.unheardId !== undefined) return withBill(value);
  if (value?.roundLocked === undefined) return value;
  const { roundLocked, unheard = [], ...sale } = value;
  return { ...sale, unheard: withRound(unheard, roundLocked) };
}

const withRound = (unheard: string[], isLocked = false): string[] => [
  ...unheard.filter(what => what !== 'round'),
  ...(isLocked ? ['round'] : []),
];

/** Its table's bill is read again, but not while a round is locked. */
function withBill({ unheardId, roundLocked, sentLines: items = [], ...sale }: FormerSale) {
  const { orderId: id, existingTotal: total, waiterName, customerName, billPrinted } = sale.activeTable ?? {};
  const told = { waiter_name: waiterName, customer_name: customerName, bill_printed_at: billPrinted };
  return {
    ...sale,
    unheard: withRound(unheardId === sale.clientOrderId ? ['sale'] : [], roundLocked),
    bill: id ? { id, items, total, ...told } : null,
  };
}
