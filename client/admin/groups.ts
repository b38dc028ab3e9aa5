import {
  ArrowRightLeft,
  Boxes,
  CalendarClock,
  ChartLine,
  ClipboardList,
  ClipboardPen,
  ListChecks,
  MonitorSmartphone,
  Package,
  PackagePlus,
  Rows3,
  Settings,
  Truck,
  UserCog,
  Users,
  UtensilsCrossed,
} from 'lucide-react';
import { phrase } from '../i18n/language';
import type { LucideIcon } from '../ui/Icon';

export type NavGroup = { id: string; title: string; icon: LucideIcon };

export const ADMIN_NAV_GROUPS: NavGroup[] = [
  { id: 'catalog', title: phrase('Catalog & Products'), icon: Package },
  { id: 'inventory', title: phrase('Inventory & Stock'), icon: Boxes },
  { id: 'insights', title: phrase('Insights & Analytics'), icon: ChartLine },
  { id: 'purchasing', title: phrase('Purchasing & Suppliers'), icon: Truck },
  { id: 'dinein', title: phrase('Dine-in & Restaurant'), icon: UtensilsCrossed },
  { id: 'reports', title: phrase('Reports & Customers'), icon: Users },
  { id: 'system', title: phrase('Settings & System'), icon: Settings },
];

export const WEB_TOP_PATHS = ['/admin', '/admin/overview', '/admin/orders'];

export const WEB_NAV_GROUPS: (NavGroup & { administrator?: true; paths: string[] })[] = [
  {
    id: 'web-catalog',
    title: phrase('Products'),
    icon: Package,
    paths: [
      '/admin/products',
      '/admin/branch-prices',
      '/admin/categories',
      '/admin/modifiers',
      '/admin/promotions',
      '/admin/import',
      '/admin/labels',
      '/admin/subscriptions',
    ],
  },
  {
    id: 'web-inventory',
    title: phrase('Inventory'),
    icon: Boxes,
    paths: [
      '/admin/items',
      '/admin/inventory',
      '/admin/low-stock',
      '/admin/expiry',
      '/admin/stocktake',
      '/admin/manufacturing',
      '/admin/stock-matrix',
      '/admin/stock-adjustments',
      '/admin/stock-transfers',
    ],
  },
  {
    id: 'web-purchasing',
    title: phrase('Purchasing'),
    icon: Truck,
    paths: ['/admin/purchases', '/admin/suppliers', '/admin/costs'],
  },
  {
    id: 'web-dinein',
    title: phrase('Table Services'),
    icon: UtensilsCrossed,
    paths: ['/admin/tables', '/admin/waiter-access', '/admin/kds-access', '/admin/digital-menu'],
  },
  {
    id: 'web-crm',
    title: phrase('Customers & Channels'),
    icon: Users,
    paths: ['/admin/customers', '/admin/sales-channels'],
  },
  {
    id: 'web-users',
    title: phrase('Users'),
    icon: UserCog,
    administrator: true,
    paths: ['/admin/cashiers', '/admin/team'],
  },
  {
    id: 'web-devices',
    title: phrase('Locations & Devices'),
    icon: MonitorSmartphone,
    administrator: true,
    paths: ['/admin/branches', '/admin/tablet-access', '/admin/device-profiles'],
  },
  {
    id: 'web-settings',
    title: phrase('Settings'),
    icon: Settings,
    administrator: true,
    paths: [
      '/admin/settings',
      '/admin/customer-display',
      '/admin/printing',
      '/admin/alerts',
      '/admin/audit',
      '/admin/ai',
      '/admin/backup',
    ],
  },
];

/** On the web these are reached through the reports and the palette. */
export const WEB_REPORT_PATHS = [
  '/admin/sales-analytics',
  '/admin/sales-reports',
  '/admin/daily-reports',
  '/admin/inventory-dashboard',
  '/admin/menu-engineering',
  '/admin/inventory-turnover',
  '/admin/inventory-usage',
  '/admin/inventory-forecast',
  '/admin/inventory-valuation',
  '/admin/supplier-prices',
];

/** A row that is not a warehouse's `own` shows when the entry of its path does. */
type WarehouseRow = { path: string; name: string; icon: LucideIcon; own?: true; sep?: true };

export const WAREHOUSE_NAV: WarehouseRow[] = [
  { path: '/admin', name: phrase('Stock'), icon: Boxes, own: true },
  { path: '/admin/purchases', name: phrase('Receiving'), icon: PackagePlus },
  { path: '/admin/stock-transfers', name: phrase('Transfers'), icon: ArrowRightLeft },
  { path: '/admin/stocktake', name: phrase('Stock count'), icon: ClipboardList },
  { path: '/admin/stock-adjustments', name: phrase('Waste & adjustments'), icon: ClipboardPen },
  { path: '/admin/warehouse/reorder', name: phrase('Reorder list'), icon: ListChecks, own: true },
  { path: '/admin/suppliers', name: phrase('Suppliers'), icon: Truck },
  { path: '/admin/expiry', name: phrase('Expiry'), icon: CalendarClock },
  { path: '/admin/warehouse/areas', name: phrase('Storage areas'), icon: Rows3, own: true, sep: true },
  { path: '/admin/inventory', name: phrase('Item settings'), icon: Settings },
];
