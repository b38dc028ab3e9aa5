import type { ComponentType } from 'react';
import type { ReportQuery } from '../../../shared/reports/query';
import type { SalesDimension } from '../../../shared/reports/salesBy';
import type { WebSession } from '../../../shared/web/session';
import { withQuery } from '../../office/useFilters';
import { reportById } from '../../reports/catalogue/lookup';
import type { ReportEntry } from '../../reports/catalogue/reports';
import type { ReportRange } from '../../reports/range/useReportRange';
import { CustomersView } from './views/CustomersView';
import { DevicesView } from './views/DevicesView';
import { CashDrawerView, DailyView } from './views/days';
import { LossView, type LossViewName } from './views/LossView';
import { ProfitProductsView, ProfitSummaryView } from './views/profit';
import { StaffView, type StaffViewName } from './views/StaffView';
import { SalesByView, SummaryView, TimeView } from './views/sales';

export type MobileReportSpec = {
  /** Makes the request of the period; a report without periods has one path. */
  path: string | ((period: ReportQuery) => string);
  /** Draws the answer. */
  View: ComponentType<{ answer: object; range: ReportRange; session: WebSession }>;
};

const inPeriod = (path: string, query?: ReportQuery) => (period: ReportQuery) =>
  withQuery(`/reports/${path}`, { ...query, ...period });

const salesBy = (dim: SalesDimension): MobileReportSpec => ({
  path: inPeriod('sales-by', { dim }),
  View: SalesByView,
});
const staff = (view: StaffViewName): MobileReportSpec => ({
  path: inPeriod('staff'),
  View: props => <StaffView {...props} view={view} />,
});
const loss = (view: LossViewName): MobileReportSpec => ({
  path: inPeriod('loss'),
  View: props => <LossView {...props} view={view} />,
});
const customers = (view: 'top' | 'receivables'): MobileReportSpec => ({
  path: inPeriod('customers'),
  View: props => <CustomersView {...props} view={view} />,
});

/**
 * The reports that the phone shows, by their ids in the catalogue, which has the titles and says what is switched on.
 * Each family lists its reports in this order.
 */
export const managerReportSpecs: Record<string, MobileReportSpec> = {
  'summary-sales': { path: inPeriod('sales-analytics'), View: SummaryView },
  'summary-daily': { path: '/days?limit=90', View: DailyView },
  'summary-cash-drawer': { path: inPeriod('cash-drawer'), View: CashDrawerView },
  'profit-summary': { path: inPeriod('profit', { granularity: 'day' }), View: ProfitSummaryView },
  'profit-products': { path: inPeriod('profit/products', { by: 'product' }), View: ProfitProductsView },
  'sales-product': salesBy('product'),
  'sales-category': salesBy('category'),
  'sales-payment': salesBy('payment'),
  'sales-channel': salesBy('channel'),
  'sales-order-type': salesBy('order_type'),
  'sales-branch': salesBy('branch'),
  'staff-cashier': staff('sales'),
  'staff-hours': staff('hours'),
  'staff-drawer': staff('drawer'),
  'staff-accountability': staff('accountability'),
  'time-peak': { path: inPeriod('time'), View: TimeView },
  'time-day': salesBy('day'),
  'time-hour': salesBy('hour'),
  'time-dow': salesBy('dow'),
  'time-daypart': salesBy('daypart'),
  'loss-summary': loss('summary'),
  'loss-discounts': loss('discounts'),
  'loss-voids': loss('voids'),
  'loss-returns': loss('returns'),
  'cust-top': customers('top'),
  'cust-receivables': customers('receivables'),
  'dev-fleet': { path: '/web/reports/devices', View: DevicesView },
};

export const reportSpecFor = (id: string): MobileReportSpec | undefined =>
  Object.hasOwn(managerReportSpecs, id) ? managerReportSpecs[id] : undefined;

export const phoneReports = (): ReportEntry[] =>
  Object.keys(managerReportSpecs).flatMap(id => reportById(id) ?? []);
