import {
  Boxes,
  CircleDollarSign,
  Clock,
  IdCard,
  LayoutDashboard,
  MonitorSmartphone,
  Receipt,
  TicketPercent,
  Users,
  UtensilsCrossed,
} from 'lucide-react';
import { phrase } from '../../i18n/language';
import type { LucideIcon } from '../../ui/Icon';

export type ReportFamily = { id: string; title: string; desc: string; icon: LucideIcon };

const family = (id: string, icon: LucideIcon, title: string, desc: string): ReportFamily => ({
  id,
  title,
  desc,
  icon,
});

/** The groups of the report catalogue, in the order in which the owner reads them. */
export const reportFamilies: readonly ReportFamily[] = [
  family('summary', LayoutDashboard, phrase('Summary'), phrase('The whole shop at a glance')),
  family('profit', CircleDollarSign, phrase('Profit'), phrase('What you actually earn, after cost and tax')),
  family('sales', Receipt, phrase('Sales'), phrase('Revenue broken down by every dimension')),
  family('staff', IdCard, phrase('Staff'), phrase('Performance and accountability per employee')),
  family('time', Clock, phrase('Time|reports'), phrase('When the money actually comes in')),
  family('loss', TicketPercent, phrase('Discounts & Loss'), phrase('Where revenue leaks out')),
  family('customers', Users, phrase('Customers'), phrase('Who buys, how often, and what they owe')),
  family(
    'tables',
    UtensilsCrossed,
    phrase('Table Service'),
    phrase('Dine-in turnover and waiter performance'),
  ),
  family('inventory', Boxes, phrase('Inventory Insights'), phrase('Stock value, movement and profitability')),
  family(
    'devices',
    MonitorSmartphone,
    phrase('Devices & Sync'),
    phrase('Branches, tills and their last contact'),
  ),
];
