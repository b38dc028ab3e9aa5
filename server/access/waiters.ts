import type { Request } from 'express';
import { normalizeRole, type Role } from '../../shared/access';
import { validateWaiterToken, type WaiterSession } from './deviceSessions';

/**
 * The roles whose own PIN lets a tablet do on the floor what the till can. It also opens the kitchen's board where that
 * has PINs of its own.
 */
export const WAITER_UNLOCKED_ROLES: readonly Role[] = ['owner', 'manager'];

export const WAITER_NOT_ALLOWED_AR = 'هذا الإجراء غير مفعّل لحسابك. اطلب من المدير تفعيله أو نفّذه من الكاشير.';
export const NOT_YOUR_TABLE_AR = 'هذه الطاولة لويتر آخر — اطلب منه تسليمها لك، أو نفّذ الإجراء من الكاشير.';

/** The waiter who sent this, also from a waiter screen on the till's own machine; null for the till. */
export function waiterSessionOf(req: Request): WaiterSession | null {
  return req.waiter ?? validateWaiterToken(req.get('x-waiter-token'));
}

export function isManagerWaiterSession(
  session: Pick<WaiterSession, 'kind' | 'role'> | null | undefined,
): boolean {
  return session?.kind === 'cashier' && WAITER_UNLOCKED_ROLES.includes(normalizeRole(session.role));
}

/**
 * For whom the counter prints kitchen tickets: the name on them, or the empty text for the till, which prints
 * its own.
 */
export function kitchenQueueOwner(req: Request, waiter: WaiterSession | null): string {
  if (waiter) return waiter.name;
  return req.tabletDevice ? req.employee?.name || req.tabletDevice.name || 'tablet' : '';
}
