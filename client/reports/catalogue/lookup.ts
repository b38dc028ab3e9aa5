import { ReportCatalog, type ReportEntry } from './reports';

export const reportByPath = (path: string): ReportEntry | undefined =>
  ReportCatalog.find(report => report.path === path);

export const reportById = (id: string): ReportEntry | undefined =>
  ReportCatalog.find(report => report.id === id);

const FEATURED = [
  'summary-sales',
  'profit-summary',
  'summary-daily',
  'summary-cash-drawer',
  'profit-products',
  'sales-product',
  'sales-category',
  'sales-payment',
  'sales-channel',
  'sales-order-type',
  'sales-branch',
  'staff-cashier',
  'staff-hours',
  'staff-drawer',
  'staff-accountability',
  'time-peak',
  'time-day',
  'time-hour',
  'time-dow',
  'time-daypart',
  'loss-summary',
  'loss-discounts',
  'loss-voids',
  'loss-returns',
  'cust-top',
  'cust-receivables',
  'dev-fleet',
];

/** The reports that the owner's phone can show. */
export const featuredReportEntries = (): ReportEntry[] => FEATURED.flatMap(id => reportById(id) ?? []);
