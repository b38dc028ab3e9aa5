import type { Request } from 'express';
import type { DeviceLoginRequest } from '../../shared/deviceAccess';
import type { Driver } from '../db/contract';
import type { CashierRow } from '../db/rows';
import { readFields, readText } from '../http/body';
import { forCallers, httpError } from '../http/errors';
import { loginThrottled } from './attempts';
import { clientIp } from './network';
import { managerPinHash } from './pin';
import { pinTaken } from './pinTaken';
import { hashCode } from './secrets';

/* What the PINs of waiters' tablets and of kitchen screens have in common. */

/** Counts an attempt to sign in and gives the digest of its PIN. */
export function readSignInPin(req: Request): string {
  if (loginThrottled(clientIp(req))) throw httpError(429, 'Too many attempts. Wait a minute and try again.');
  const { pin } = readFields<DeviceLoginRequest>(req.body);
  if (typeof pin !== 'string' || pin === '') throw httpError(400, forCallers('PIN is required.'));
  return hashCode(pin);
}

type Employee = Pick<CashierRow, 'id' | 'name' | 'role'>;

/** The employee who signs in on a device with their own PIN. */
export async function employeeWithPin(db: Driver, pinHash: string): Promise<Employee> {
  const employee = await db.get<Employee>(
    'SELECT id, name, role FROM cashiers WHERE active = 1 AND pin_hash = ?',
    pinHash,
  );
  if (!employee) throw httpError(401, 'Incorrect PIN.');
  return employee;
}

/** The digest of a PIN that the owner gives a waiter or a screen. */
export function readDevicePin(value: unknown): string {
  const pin = typeof value === 'string' ? value : readText(value);
  if (!/^\d{4,8}$/.test(pin)) throw httpError(400, 'PIN must be 4 to 8 digits.');
  return hashCode(pin);
}

/** The manager PIN is taken, too: on a waiter's or a kitchen's device it would approve everything. */
export async function refuseTakenPin(...asked: Parameters<typeof pinTaken>): Promise<void> {
  const [, pinHash] = asked;
  if ((await pinTaken(...asked)) || pinHash === (await managerPinHash())) {
    throw httpError(409, 'This PIN is already in use. Choose another.');
  }
}
