import type { EmployeeSession } from '../../shared/cashiers';

/** The owner's web session. Only the hosted server puts one on a request. */
export type OwnerSession = {
  uid?: string;
  role?: string;
  permissions?: string[];
  bid?: string;
  branch?: string;
  syncDevice?: string;
  /** What the clock of the repeated till reads now; not every till says. */
  tillClock?: string;
  /** The repeated till keeps the shop's stock, and knows what its sales cost. */
  keepsStock?: boolean;
  till?: boolean;
  device?: string;
  /** The shift in which the repeated order stays. */
  shift?: string;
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
