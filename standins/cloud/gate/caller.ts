import type { Request } from 'express';
import { httpError } from '../../../server/http/errors';
import type { Pass } from './pass';

export const MEMBER_ROLES = ['owner', 'manager', 'accountant', 'inventory', 'viewer', 'cashier'] as const;
export type MemberRole = (typeof MEMBER_ROLES)[number];

/** `till`: an online till's page. `sync`: a desktop or thin till with its token. */
export type Role = MemberRole | 'till' | 'sync' | 'waiter' | 'kitchen';

export type Caller = {
  role: Role;
  /** The account, or the device. */
  id: string;
  /** The address, or the device's name. */
  name: string;
  pass: Pass;
  /** Where it writes: the pass's branch, else the business's only one, else empty. */
  branch: string;
};

/** Says who carries a pass, or throws when it holds no longer. It runs inside the pass's business. */
export type Identify = (pass: Pass, req: Request) => Promise<Pick<Caller, 'role' | 'id' | 'name'>>;

/** Pages end their sign-in on exactly this text. */
export const notSignedIn = (reason?: string) => httpError(401, 'Not authenticated.', undefined, { reason });

declare global {
  namespace Express {
    interface Request {
      /** Set by the cloud's gate, for everything behind it. */
      caller: Caller;
      /** Runs before the request's connection goes back, also when its caller has hung up. */
      letGo?: () => Promise<unknown>;
    }
  }
}
