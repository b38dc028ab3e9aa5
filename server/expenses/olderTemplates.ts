import { nowIso } from '../clock';
import { type Driver, inTransaction } from '../db/contract';
import { insertRow } from '../db/row';
import { expenseTables } from '../db/schema/expenses';
import { createTableSql } from '../db/schema/table';
import { installChangeCapture } from '../sync/capture';
import { firstOf, monthKey } from './months';

type OlderTemplate = {
  id: number | string;
  name: string;
  amount: number;
  category?: string | null;
  start_month?: string | null;
  active?: number | null;
};

/** Rebuilds the table of recurring costs where the shop's file has it from before `start_date`. */
export async function migrateRecurringExpenses(db: Driver): Promise<void> {
  const columns = await db.all<{ name: string }>("SELECT name FROM pragma_table_info('recurring_expenses')");
  if (columns.length === 0 || columns.some(({ name }) => name === 'start_date')) return;
  const thisMonth = monthKey(nowIso());
  await inTransaction(db, async tx => {
    const older = await tx.all<OlderTemplate>('SELECT * FROM recurring_expenses');
    await tx.exec('DROP TABLE recurring_expenses');
    await tx.exec(createTableSql(expenseTables.find(({ name }) => name === 'recurring_expenses')!));
    for (const template of new Map(older.map(row => [String(row.id), row])).values()) {
      await insertRow(tx, 'recurring_expenses', {
        id: String(template.id),
        name: template.name,
        category: template.category ?? '',
        amount: template.amount,
        start_date: firstOf(template.start_month ?? thisMonth),
        active: template.active === 0 ? 0 : 1,
        // The older shape had booked every month up to this one.
        last_generated_month: thisMonth,
      });
    }
  });
  // The triggers went with the table.
  await installChangeCapture(db);
}
