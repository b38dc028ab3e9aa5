import {
  Armchair,
  ArrowRightLeft,
  BadgeDollarSign,
  Barcode,
  Bell,
  Bike,
  Bot,
  Boxes,
  Calculator,
  CalendarCheck,
  CalendarClock,
  CalendarDays,
  ChartColumn,
  ChartLine,
  ChefHat,
  ClipboardList,
  ClipboardPen,
  Coins,
  ConciergeBell,
  CookingPot,
  CreditCard,
  DatabaseBackup,
  Factory,
  FileUp,
  Gauge,
  GraduationCap,
  Grid3x3,
  HandCoins,
  History,
  IdCard,
  KeyRound,
  Layers,
  Monitor,
  MonitorCog,
  Package,
  PackageMinus,
  Printer,
  QrCode,
  RefreshCw,
  Scale,
  ScrollText,
  Settings,
  ShoppingCart,
  SlidersHorizontal,
  Store,
  Sun,
  Tablet,
  Tags,
  TicketPercent,
  TrendingUp,
  Truck,
  Users,
  Wheat,
} from 'lucide-react';
import type { PermissionKey } from '../../shared/access';
import type { Features } from '../../shared/features';
import { phrase } from '../i18n/language';
import type { LucideIcon } from '../ui/Icon';

export type AdminNavEntry = {
  name: string;
  path: string;
  icon: LucideIcon;
  perm: PermissionKey;
  /** Its group on the desktop; without one it stands above the groups. */
  group?: string;
  /** This kind of shop has the page. One that is not offered is guarded all the same. */
  offered: boolean;
};

type Shop = { web: boolean; supermarket: boolean; features: Features; stores: number };

const FINANCE = 'reports.financial';
const PRODUCTS = 'products.manage';
const STOCK = 'inventory.manage';
const SETTINGS = 'settings.manage';
const EXPENSES = 'expenses.manage';
const SUPPLIERS = 'suppliers.manage';
const STAFF = 'employees.manage';

const entry = (
  name: string,
  path: string,
  icon: LucideIcon,
  perm: PermissionKey,
  group?: string,
  offered = true,
): AdminNavEntry => ({ name, path, icon, perm, group, offered });

/** Every page of the sidebar. The order holds inside each group, and the first that somebody may open is their home. */
export function adminEntries({ web, supermarket, features: on, stores }: Shop): AdminNavEntry[] {
  return [
    entry(phrase('Today'), '/admin', Sun, FINANCE),
    entry(phrase('Overview'), '/admin/overview', ChartColumn, FINANCE),
    entry(phrase('Products'), '/admin/products', Package, PRODUCTS, 'catalog'),
    entry(
      supermarket ? phrase('Import Products') : phrase('Import Menu'),
      '/admin/import',
      FileUp,
      PRODUCTS,
      'catalog',
    ),
    entry(phrase('Low Stock'), '/admin/low-stock', PackageMinus, STOCK, 'inventory', supermarket),
    entry(phrase('Labels'), '/admin/labels', Barcode, PRODUCTS, 'catalog', supermarket),
    entry(phrase('Expiry'), '/admin/expiry', CalendarClock, STOCK, 'inventory', on.expiry_tracking),
    entry(phrase('Stocktake & Waste'), '/admin/stocktake', ClipboardList, STOCK, 'inventory', on.stocktake),
    entry(phrase('Categories'), '/admin/categories', Tags, PRODUCTS, 'catalog'),
    entry(phrase('Printing Settings'), '/admin/printing', Printer, SETTINGS, 'system'),
    entry(phrase('Product Options'), '/admin/modifiers', SlidersHorizontal, PRODUCTS, 'catalog'),
    entry(phrase('Promotions'), '/admin/promotions', TicketPercent, PRODUCTS, 'catalog', on.promotions),
    entry(phrase('Sales Channels'), '/admin/sales-channels', Bike, PRODUCTS, 'system', on.sales_channels),
    entry(phrase('Inventory Dashboard'), '/admin/inventory-dashboard', Gauge, STOCK, 'insights'),
    entry(phrase('Menu Engineering'), '/admin/menu-engineering', ChefHat, FINANCE, 'insights'),
    entry(phrase('Inventory Turnover'), '/admin/inventory-turnover', RefreshCw, STOCK, 'insights'),
    entry(phrase('Material Usage'), '/admin/inventory-usage', Wheat, STOCK, 'insights'),
    entry(phrase('Consumption Forecast'), '/admin/inventory-forecast', ChartLine, STOCK, 'insights'),
    entry(phrase('Inventory Valuation'), '/admin/inventory-valuation', Coins, FINANCE, 'insights'),
    entry(phrase('Inventory'), '/admin/inventory', Boxes, STOCK, 'inventory'),
    entry(phrase('Manufacturing'), '/admin/manufacturing', Factory, STOCK, 'inventory', on.manufacturing),
    entry(phrase('Purchases'), '/admin/purchases', ShoppingCart, EXPENSES, 'purchasing'),
    entry(phrase('Suppliers'), '/admin/suppliers', Truck, SUPPLIERS, 'purchasing', on.suppliers),
    entry(phrase('Supplier Prices'), '/admin/supplier-prices', Scale, SUPPLIERS, 'purchasing', on.suppliers),
    entry(phrase('Customers'), '/admin/customers', Users, FINANCE, 'reports', on.customers_credit),
    entry(phrase('Tables'), '/admin/tables', Armchair, SETTINGS, 'dinein', on.tables),
    entry(
      phrase('Waiter Tablets'),
      '/admin/waiter-access',
      ConciergeBell,
      SETTINGS,
      'dinein',
      on.tables && (!web || on.waiter_app),
    ),
    entry(
      phrase('Kitchen Display'),
      '/admin/kds-access',
      CookingPot,
      SETTINGS,
      'dinein',
      web ? on.kds : on.tables,
    ),
    entry(phrase('Digital Menu'), '/admin/digital-menu', QrCode, SETTINGS, 'dinein', !web || on.digital_menu),
    entry(phrase('Cashier Tablets'), '/admin/tablet-access', Tablet, SETTINGS, 'system'),
    entry(
      phrase('Subscriptions'),
      '/admin/subscriptions',
      CalendarCheck,
      PRODUCTS,
      'catalog',
      on.subscriptions,
    ),
    entry(phrase('Orders History'), '/admin/orders', ScrollText, FINANCE, 'reports'),
    entry(phrase('Sales Analytics'), '/admin/sales-analytics', TrendingUp, FINANCE, 'reports'),
    entry(phrase('Product & Payment Reports'), '/admin/sales-reports', CreditCard, FINANCE, 'reports'),
    entry(phrase('Daily Reports'), '/admin/daily-reports', CalendarDays, FINANCE, 'reports'),
    entry(phrase('Tips'), '/admin/tips', HandCoins, FINANCE, 'reports'),
    entry(web ? phrase('Expenses') : phrase('Cost Analysis'), '/admin/costs', Calculator, FINANCE, 'reports'),
    entry(phrase('Cashiers'), '/admin/cashiers', IdCard, STAFF, 'system'),
    entry(phrase('Device profiles'), '/admin/device-profiles', MonitorCog, SETTINGS, 'system'),
    entry(phrase('Locations'), '/admin/branches', Store, SETTINGS, 'system', web),
    entry(phrase('Stock by Location'), '/admin/stock-matrix', Grid3x3, STOCK, 'inventory', web),
    entry(
      phrase('Branch Prices'),
      '/admin/branch-prices',
      BadgeDollarSign,
      SETTINGS,
      'catalog',
      web && stores > 1,
    ),
    entry(phrase('Stock Adjustments'), '/admin/stock-adjustments', ClipboardPen, STOCK, 'inventory', web),
    entry(phrase('Materials'), '/admin/items', Layers, STOCK, 'inventory', web),
    entry(
      phrase('Stock Transfers'),
      '/admin/stock-transfers',
      ArrowRightLeft,
      STOCK,
      'inventory',
      web && (on.central_warehouse || on.staff_food_store),
    ),
    entry(phrase('Sign-in accounts'), '/admin/team', KeyRound, SETTINGS, 'system', web),
    entry(phrase('Business Settings'), '/admin/settings', Settings, SETTINGS, 'system'),
    entry(phrase('Customer Display'), '/admin/customer-display', Monitor, SETTINGS, 'system'),
    entry(phrase('Owner Alerts'), '/admin/alerts', Bell, SETTINGS, 'system', web && on.owner_alerts),
    entry(phrase('Audit Log'), '/admin/audit', History, FINANCE, 'system', web && on.audit_log),
    entry(phrase('AI Assistant'), '/admin/ai', Bot, SETTINGS, 'system', web && on.ai_assistant),
    entry(phrase('Learning'), '/admin/learn', GraduationCap, FINANCE, undefined, web),
    entry(phrase('Backup'), '/admin/backup', DatabaseBackup, SETTINGS, 'system', !web),
  ];
}

/** Whether an address is that page or lies below it. Below `/admin` lie the others. */
export const isAt = (address: string, page: string): boolean =>
  address === page || (page !== '/admin' && address.startsWith(`${page}/`));
