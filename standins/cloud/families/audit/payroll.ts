import { readNumber, readText } from '../../../../server/http/body';
import { db } from '../../database/handle';
import type { ActionKey } from './labels';
import type { Watch } from './watch';

const KINDS: Record<string, ActionKey> = { overtime: 'payroll_overtime', payment: 'payroll_payment' };

const entryOf = (id: string) =>
  db.get<{ name: string; kind: string; amount: number; paid_from: string }>(
    `SELECT e.name, n.kind, n.amount, n.paid_from
       FROM payroll_entries n JOIN payroll_employees e ON e.id = n.employee_id
      WHERE n.id = ? AND n.voided_at = ''`,
    id,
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
