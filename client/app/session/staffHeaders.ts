import { setStaffHeaders } from '../api';
import { heldAdminPin } from './adminPin';
import { storedEmployeeToken } from './cashierSession';

/** Who sends a request: the signed-in cashier, and the manager PIN while the back office is open. */
export function authHeaders(): Record<string, string> {
  const pin = heldAdminPin();
  return { ...(pin && { 'x-admin-pin': pin }), ...employeeTokenHeader() };
}

export function employeeTokenHeader(): Record<string, string> {
  const token = storedEmployeeToken();
  return token ? { 'x-employee-token': token } : {};
}

setStaffHeaders(asker => (asker === 'staff' ? authHeaders() : employeeTokenHeader()));
