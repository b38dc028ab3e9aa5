import { numberOf, r3, sumOf } from '../../../shared/money/fils';
import { BUILTIN_PAYMENT_METHODS } from '../../../shared/money/paymentMethods';
import type { OrderLine } from '../../../shared/orders/lines';
import { quantityOf, splitLineAndDiscount } from '../../../shared/orders/sentLines';

/** One bill divided among its guests. Every unit of every line is on exactly one of their bills. */
export type BillSplit = {
  billCount: number;
  /** For each line: how many of its units each bill holds. A bill without any has no entry. */
  alloc: Record<number, number>[];
  methods: string[];
};

/** A guest's bill that was paid by itself. */
export type PaidBill = { idx: number; amount: number; method: string };

export const MOST_BILLS = 99;

/** A single unit or a weight moves whole. */
export const splitsPerUnit = (line: OrderLine): boolean =>
  Number.isInteger(quantityOf(line)) && quantityOf(line) >= 2;

/** One bill after the last paid one always stays open. */
export const fewestBills = (paid: PaidBill[]): number => Math.max(2, ...paid.map(({ idx }) => idx + 2));

const indexes = (count: number) => Array.from({ length: count }, (_, idx) => idx);

export const unpaidBills = (billCount: number, paid: PaidBill[]): number[] =>
  indexes(billCount).filter(idx => !paid.some(bill => bill.idx === idx));

export function initialBillSplit(lines: OrderLine[], paid: PaidBill[]): BillSplit {
  const billCount = fewestBills(paid);
  const first = unpaidBills(billCount, paid)[0]!;
  return {
    billCount,
    alloc: lines.map(line => ({ [first]: quantityOf(line) })),
    methods: indexes(billCount).map(() => 'Cash'),
  };
}

export const unitsOn = (split: BillSplit, line: number, bill: number): number =>
  split.alloc[line]?.[bill] ?? 0;

/** The units of a line that nobody has paid for yet. */
export const freeUnits = (split: BillSplit, line: number, paid: PaidBill[]): number =>
  sumOf(unpaidBills(split.billCount, paid).map(bill => unitsOn(split, line, bill)));

/** What was on the bills that go joins the last one that stays. */
export function withBillCount(split: BillSplit, wanted: number, paid: PaidBill[]): BillSplit {
  const billCount = Math.max(fewestBills(paid), Math.min(MOST_BILLS, Math.trunc(wanted)));
  const alloc = split.alloc.map(units => {
    const kept: Record<number, number> = {};
    for (const [bill, count] of Object.entries(units)) {
      const to = Math.min(Number(bill), billCount - 1);
      kept[to] = (kept[to] ?? 0) + count;
    }
    return kept;
  });
  return { billCount, alloc, methods: indexes(billCount).map(bill => split.methods[bill] ?? 'Cash') };
}

type Assignment = { line: number; bill: number; units: number };

/** Units come from the other unpaid bills in their order, and go back to the first of them. */
export function withUnits(split: BillSplit, { line, bill, units }: Assignment, paid: PaidBill[]): BillSplit {
  const others = unpaidBills(split.billCount, paid).filter(other => other !== bill);
  if (others[0] === undefined) return split;
  const target = Math.max(0, Math.min(units, freeUnits(split, line, paid)));
  const next = { ...split.alloc[line], [bill]: target };
  let needed = target - unitsOn(split, line, bill);
  for (const other of others) {
    const taken = Math.min(needed, next[other] ?? 0);
    next[other] = (next[other] ?? 0) - taken;
    needed -= taken;
  }
  const held = Object.fromEntries(Object.entries(next).filter(([, count]) => count > 0));
  return { ...split, alloc: split.alloc.with(line, held) };
}

export function withNextMethod(split: BillSplit, bill: number): BillSplit {
  const methods: readonly string[] = BUILTIN_PAYMENT_METHODS;
  const next = methods[(methods.indexOf(split.methods[bill] ?? 'Cash') + 1) % methods.length]!;
  return { ...split, methods: split.methods.with(bill, next) };
}

export type GuestBill = PaidBill & { paid: boolean; lines: OrderLine[] };

/**
 * The paid bills and those that hold something, in their order. Discounts, charges and tax are inside `remaining`,
 * which is shared by the lines' menu prices; the last bill takes the odd fils.
 */
export function guestBills(
  split: BillSplit,
  lines: OrderLine[],
  remaining: number,
  paid: PaidBill[],
): GuestBill[] {
  const linesOn = (bill: number) => lines.flatMap((line, at) => partOf(line, unitsOn(split, at, bill)));
  const grossOf = (bill: number) => sumOf(linesOn(bill).map(line => numberOf(line.price) * line.quantity));
  const holding = unpaidBills(split.billCount, paid).filter(bill => grossOf(bill) > 0);
  const gross = sumOf(holding.map(grossOf));
  let left = remaining;
  const open = holding.map(idx => {
    const amount = r3(idx === holding.at(-1) ? left : (remaining * grossOf(idx)) / gross);
    left -= amount;
    return { idx, amount, method: split.methods[idx] ?? 'Cash', paid: false };
  });
  return [...paid.map(bill => ({ ...bill, paid: true })), ...open]
    .sort((a, b) => a.idx - b.idx)
    .map(bill => ({ ...bill, lines: linesOn(bill.idx) }));
}

const partOf = (line: OrderLine, quantity: number): OrderLine[] =>
  quantity > 0 ? [splitLineAndDiscount(line, quantity).taken] : [];
