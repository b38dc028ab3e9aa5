import { nowIso } from '../../../../server/clock';
import type { Transaction } from '../../../../server/db/contract';
import { httpError } from '../../../../server/http/errors';
import { genId } from '../../../../server/ids';
import { db } from '../../database/handle';
import { type EmployeeRecord, refusal } from './bodies';

export const unknownEmployee = () =>
  httpError(404, 'not_found', undefined, { message: 'Employee not found.' });

async function checkBranch(id: string): Promise<void> {
  if (!id) return;
  const branch = await db.get(
    "SELECT id FROM branches WHERE id = ? AND kind = 'store' AND status = 'active'",
    id,
  );
  if (!branch) throw refusal('unknown_branch');
}

export async function addEmployee(
  tx: Transaction,
  { name, base_salary, role_title, branch_id }: EmployeeRecord,
) {
  await checkBranch(branch_id);
  const id = genId();
  await tx.run(
    'INSERT INTO payroll_employees (id, name, base_salary, role_title, branch_id, created_at) VALUES (?, ?, ?, ?, ?, ?)',
    [id, name, base_salary, role_title, branch_id, nowIso()],
  );
  return { id, name };
}

export async function editEmployee(
  tx: Transaction,
  id: string,
  { name, base_salary, role_title, branch_id, active }: EmployeeRecord,
) {
  const before = await tx.get<{ branch_id: string }>(
    'SELECT branch_id FROM payroll_employees WHERE id = ?',
    id,
  );
  if (!before) throw unknownEmployee();
  // Somebody whose branch was suspended can still be edited, and made inactive.
  if (branch_id !== before.branch_id) await checkBranch(branch_id);
  await tx.run(
    'UPDATE payroll_employees SET name = ?, base_salary = ?, role_title = ?, branch_id = ?, active = ? WHERE id = ?',
    [name, base_salary, role_title, branch_id, active, id],
  );
  return { id, name };
}
