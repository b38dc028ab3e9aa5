import { readNumber, readText } from '../../../../server/http/body';
import { db } from '../../database/handle';
import { inMonth } from '../payroll/month';
import type { ActionKey } from './labels';
import { comparing, type Watch } from './watch';

const KINDS: Record<string, ActionKey> = { overtime: 'payroll_overtime', payment: 'payroll_payment' };

const entryOf = (id: string) =>
  db.get<{ name: string; kind: string; amount: number; paid_from: string }>(
    `SELECT e.name, n.kind, n.amount, n.paid_from
       FROM payroll_entries n JOIN payroll_employees e ON e.id = n.employee_id
      WHERE n.id = ? AND n.voided_at = ''`,
    id,
  );

/** Compares the salary in the month that the change names, or the latest one when it names none. */
export const salaryChanged = comparing(
  ({ id, body }) =>
    db.get<{ name: string; salary: number }>(
      `SELECT e.name, ${inMonth('base_salary')} AS salary FROM payroll_employees e WHERE e.id = ?`,
      [readText(body.month) || '9999-12', id],
    ),
  (old, now, { id, body }) => {
    if (!old || !now || old.salary === now.salary) return undefined;
    const change = { old_price: old.salary, new_price: now.salary };
    const details = { name: now.name, description: readText(body.month) || undefined, ...change };
    return { action: 'payroll_salary', subject_id: id, details };
  },
);

export const payEntered: Watch = async () => async reply => {
  const { kind, amount, ...details } = (await entryOf(readText(reply.id)))!;
  return { action: KINDS[kind] ?? 'payroll_advance', amount, details };
};

export const payVoided: Watch = async ({ id }) => {
  const entry = await entryOf(id);
  return () => entry && { action: 'payroll_void', amount: entry.amount, details: { name: entry.name } };
};

export const payrollClosed: Watch =
  async ({ body }) =>
  reply => ({
    action: 'payroll_close',
    amount: readNumber(reply.net_paid),
    details: { description: readText(reply.month), paid_from: readText(body.paid_from) },
  });

export const payrollReopened: Watch =
  async ({ id }) =>
  () => ({ action: 'payroll_reopen', details: { description: id } });
