/** What the owner may make of an account, in the order in which it is offered. */
export const ASSIGNABLE_ROLES = ['manager', 'cashier', 'viewer', 'accountant', 'inventory'] as const;

export const SHORTEST_PASSWORD = 8;

/** Somebody who signs in to a business's web back office. */
export type TeamMember = { user_id: string; email: string; role: string; is_self: boolean };

/** `GET /api/web/members` */
export type TeamReply = { members: TeamMember[]; assignable_roles: readonly string[] };

/** `POST /api/web/members` */
export type NewMemberRequest = { email: string; password: string; role: string };
/** `PATCH /api/web/members/:id` */
export type MemberRoleRequest = { role: string };
