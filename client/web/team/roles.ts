import { Boxes, Calculator, Crown, Eye, ShieldCheck, UserRound } from 'lucide-react';
import { phrase, t } from '../../i18n/language';
import type { LucideIcon } from '../../ui/Icon';

type MemberRole = { role: string; label: string; icon: LucideIcon; description?: string };

export const MEMBER_ROLES: MemberRole[] = [
  {
    role: 'viewer',
    label: phrase('View only'),
    icon: Eye,
    description: phrase(
      'A “view only” account can see every number — live sales, reports, stock — from the manager app on a phone, and cannot change anything. The restriction is enforced on the server, so it holds even outside the app.',
    ),
  },
  {
    role: 'accountant',
    label: phrase('Accountant'),
    icon: Calculator,
    description: phrase(
      'Sees the money side only — sales, reports, expenses, payroll and debts — and may record expenses, collect customer debts and settle suppliers. Stock screens are hidden and refused by the server.',
    ),
  },
  {
    role: 'inventory',
    label: phrase('Stock controller'),
    icon: Boxes,
    description: phrase(
      'Sees stock and purchasing only, and may run stocktakes, record damage, receive purchase orders and move stock between locations. Sales, profit and money screens are hidden and refused by the server.',
    ),
  },
  { role: 'manager', label: phrase('Manager|role'), icon: ShieldCheck },
  { role: 'cashier', label: phrase('Cashier|role'), icon: UserRound },
  { role: 'owner', label: phrase('Owner'), icon: Crown },
];

/** A role that the cloud knows and we do not goes by its own name. */
export const roleOf = (role: string): MemberRole =>
  MEMBER_ROLES.find(known => known.role === role) ?? { role, label: role, icon: UserRound };

export const roleOptions = (roles: readonly string[]) =>
  roles.map(role => ({ value: role, label: t(roleOf(role).label) }));
