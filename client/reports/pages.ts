import { type AdminPages, page } from '../app/page';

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
  'reports/time/peak': page(() => import('./time/PeakHoursPage'), 'PeakHoursPage'),
};
