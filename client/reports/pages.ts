import { type AdminPages, page } from '../app/pages/page';
import { inventoryPages } from './inventory/addresses';

const salesAnalytics = page(() => import('./sales/SalesAnalyticsPage'), 'SalesAnalyticsPage');
const salesBy = page(() => import('./sales/SalesByPage'), 'SalesByPage');
const dailyReports = page(() => import('./days/DailyReportsPage'), 'DailyReportsPage');

export const pages: AdminPages = {
  '': page(() => import('./days/AdminHome'), 'AdminHome'),
  reports: page(() => import('./home/ReportsHome'), 'ReportsHome'),
  'reports/:family': page(() => import('./home/FamilyHub'), 'FamilyHub'),
  'sales-analytics': salesAnalytics,
  'daily-reports': dailyReports,
  tips: page(() => import('./tips/TipsPage'), 'TipsPage'),
  'reports/summary/sales': salesAnalytics,
  'reports/summary/daily': dailyReports,
  'reports/summary/cash-drawer': page(() => import('./days/CashDrawerPage'), 'CashDrawerPage'),
  'reports/summary/monthly': page(() => import('./days/MonthlyDaysPage'), 'MonthlyDaysPage'),
  'reports/profit/summary': page(() => import('./profit/ProfitSummaryPage'), 'ProfitSummaryPage'),
  'reports/profit/invoices': page(() => import('./profit/ProfitInvoicesPage'), 'ProfitInvoicesPage'),
  'reports/profit/products': page(() => import('./profit/ProfitGroupsPage'), 'ProfitByProductPage'),
  'reports/profit/categories': page(() => import('./profit/ProfitGroupsPage'), 'ProfitByCategoryPage'),
  'reports/sales/:dim': salesBy,
  'reports/staff/:dim': salesBy,
  'reports/time/:dim': salesBy,
  'reports/sales/vat-return': page(() => import('./accounting/VatReturn'), 'VatReturn'),
  'reports/sales/accounting-export': page(() => import('./accounting/AccountingExport'), 'AccountingExport'),
  ...inventoryPages,
  overview: page(() => import('./overview/Dashboard'), 'Dashboard'),
  'sales-reports': page(() => import('./payments/ProductPaymentReports'), 'ProductPaymentReports'),
  'reports/loss/returns': page(() => import('./payments/ProductPaymentReports'), 'ReturnsPage'),
  'reports/staff/hours': page(() => import('./staff/StaffReport'), 'StaffHoursReport'),
  'reports/staff/drawer': page(() => import('./staff/StaffReport'), 'StaffDrawerReport'),
  'reports/staff/accountability': page(() => import('./staff/StaffReport'), 'StaffAccountabilityReport'),
  'reports/tables/turnover': page(() => import('./tables/TableServiceReport'), 'TableTurnoverReport'),
  'reports/tables/waiters': page(() => import('./tables/TableServiceReport'), 'WaiterPerformanceReport'),
  'reports/tables/moves': page(() => import('./tables/TableServiceReport'), 'TableMovesReport'),
  'reports/customers/top': page(() => import('./customers/CustomersReport'), 'TopCustomersReport'),
  'reports/customers/retention': page(() => import('./customers/CustomersReport'), 'RetentionReport'),
  'reports/customers/receivables': page(() => import('./customers/ReceivablesReport'), 'ReceivablesReport'),
  'reports/loss/summary': page(() => import('./loss/LeakageReport'), 'LeakageReport'),
  'reports/loss/discounts': page(() => import('./loss/DiscountsReport'), 'DiscountsReport'),
  'reports/loss/voids': page(() => import('./loss/VoidsReport'), 'VoidsReport'),
  'reports/loss/waste': page(() => import('./loss/WasteReport'), 'WasteReport'),
  'reports/devices/fleet': page(() => import('./devices/DevicesReport'), 'DevicesReport'),
  'reports/time/peak': page(() => import('./time/PeakHoursPage'), 'PeakHoursPage'),
};
