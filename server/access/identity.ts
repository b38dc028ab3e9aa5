import type { Permissions } from '../../shared/access';

/** Who acts in a request: a signed-in employee, or the owner when the manager PIN approved it. */
export type EmployeeSession = { id: string; name: string; role: string; permissions: Permissions };

/** The owner's web session. Only the hosted server puts one on a request. */
export type OwnerSession = {
  uid?: string;
  role?: string;
  permissions?: string[];
  bid?: string;
  branch?: string;
  syncDevice?: string;
  till?: boolean;
  device?: string;
};

declare global {
  namespace Express {
    interface Request {
      /** Set by `requirePermission`; routes without that gate see nobody. */
      employee?: EmployeeSession;
      ownerSession?: OwnerSession;
    }
  }
}
