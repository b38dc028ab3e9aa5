import type { Driver } from '../db/contract';
import { businessDays } from './drawer/businessDays';
import { cashDrawer } from './drawer/cashDrawer';
import { customers } from './people/customers';
import { loss } from './people/loss';
import { staff } from './people/staff';
import { tableService } from './people/tableService';
import { tips } from './people/tips';
import { costAnalysis } from './profit/costAnalysis';
import { dashboard } from './profit/dashboard';
import { profitInvoice, profitInvoices } from './profit/invoices';
import { grossProfit, profitProducts } from './profit/products';
import { profitSummary } from './profit/summary';
import type { Query } from './query';
import { salesAnalytics } from './sales/analytics';
import { paymentsTax } from './sales/paymentsTax';
import { products } from './sales/products';
import { returns } from './sales/returns';
import { salesBy } from './sales/salesBy';
import { time } from './sales/time';
import { inventoryDashboard } from './stock/dashboard';
import { inventoryHealth } from './stock/health';
import { materialUsage, supplierPrices } from './stock/material';
import { profitability } from './stock/profitability';
import { forecast, turnover } from './stock/turnover';
import { waste } from './stock/waste';

/** Every report, by its path under `/api`. */
export const reports = {
  '/dashboard': dashboard,
  '/reports/sales-analytics': salesAnalytics,
  '/reports/products': products,
  '/reports/payments-tax': paymentsTax,
  '/reports/returns': returns,
  '/reports/sales-by': salesBy,
  '/reports/profit': profitSummary,
  '/reports/profit/invoices': profitInvoices,
  '/reports/profit/invoices/:id': profitInvoice,
  '/reports/profit/products': profitProducts,
  '/reports/gross-profit': grossProfit,
  '/cost-analysis': costAnalysis,
  '/reports/tips': tips,
  '/reports/waste': waste,
  '/reports/staff': staff,
  '/reports/time': time,
  '/reports/loss': loss,
  '/reports/customers': customers,
  '/reports/table-service': tableService,
  '/reports/cash-drawer': cashDrawer,
  '/reports/business-days': businessDays,
  '/products/profitability': profitability,
  '/inventory/dashboard': inventoryDashboard,
  '/inventory/turnover': turnover,
  '/inventory/forecast': forecast,
  '/inventory/health': inventoryHealth,
  '/inventory/:id/usage': materialUsage,
  '/inventory/:id/suppliers': supplierPrices,
} satisfies Record<string, (db: Driver, query: Query) => Promise<object>>;

export type ReportName = keyof typeof reports;
