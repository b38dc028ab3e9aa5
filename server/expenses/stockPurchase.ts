import { PIECE } from '../../shared/units';
import { nowIso } from '../clock';
import type { Transaction } from '../db/contract';
import { isYes } from '../http/body';
import { genId } from '../ids';
import { writeExpense } from './book';

/** One line of the invoice, for people to read; a void finds the stock by `inventory_id`. */
export type PurchaseLine = {
  name: string;
  quantity: number;
  unit: string;
  cost: number;
  inventory_id?: string;
};

export const pieces = (
  name: string,
  quantity: number,
  cost: number,
  inventory_id?: string,
): PurchaseLine => ({
  name,
  quantity,
  unit: PIECE,
  cost,
  inventory_id,
});

type StockPurchase = {
  description: string;
  amount: number;
  /** ISO 8601; now when left out. */
  date?: string;
  lines: unknown[];
  source: 'restock' | 'sync' | 'import';
};

/** Books what a quick stock-in cost. It names no supplier and takes nothing out of the drawer. */
export async function bookStockPurchase(
  tx: Transaction,
  { description, amount, date, lines, source }: StockPurchase,
): Promise<void> {
  await writeExpense(tx, { id: genId(), description, amount, date: date ?? nowIso(), lines, source });
}

/**
 * Whether a stock-in books money too. Moving stock and spending money are two facts, so the caller has to
 * ask for it.
 */
export const wantsExpenseRow = ({ record_expense }: { record_expense?: unknown }): boolean =>
  isYes(record_expense);
