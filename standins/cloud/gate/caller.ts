import type { Request } from 'express';
import { httpError } from '../../../server/http/errors';
import type { MemberRole } from '../../../shared/web/memberRoutes';
import type { Pass } from './pass';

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
