import { useState } from 'react';
import {
  LOW_MARGIN_PCT,
  PROFIT_INVOICE_FILTERS,
  type ProfitInvoicesReport,
} from '../../../shared/reports/profit';
import type { ReportQuery } from '../../../shared/reports/query';
import { REPORT_WITHIN, useLoad } from '../../app/reading/useLoad';
import { phrase } from '../../i18n/language';
import { useFilters, withQuery } from '../../office/useFilters';
import { readAllRows } from '../frame/allRows';
import { stateOf } from '../useReport';

export const INVOICE_SORTS = {
  newest: { label: phrase('Newest first'), sort: 'date', dir: 'desc' },
  lowest: { label: phrase('Lowest profit first'), sort: 'profit', dir: 'asc' },
  highest: { label: phrase('Highest profit first'), sort: 'profit', dir: 'desc' },
  margin: { label: phrase('Lowest margin first'), sort: 'margin', dir: 'asc' },
};

const INVOICES = '/api/reports/profit/invoices';
const PAGE = 500;
const MOST = 5000;

/** The server filters, searches and sorts: a busy period is never here as a whole. */
export function useProfitInvoices(period: ReportQuery) {
  const [address, setAddress] = useFilters({ filter: 'all' });
  const filter = PROFIT_INVOICE_FILTERS.find(one => one === address.filter) ?? 'all';
  const [choice, setChoice] = useState({ low: String(LOW_MARGIN_PCT), order: 'newest', search: '' });
  const { sort, dir } = INVOICE_SORTS[choice.order as keyof typeof INVOICE_SORTS];
  const query: ReportQuery = { filter, low_pct: choice.low, sort, dir, q: choice.search, ...period };
  const list = withQuery(INVOICES, query);

  const [paging, setPaging] = useState({ list, limit: PAGE });
  if (paging.list !== list) setPaging({ list, limit: PAGE });
  const { data, failed, refresh } = useLoad<ProfitInvoicesReport>(withQuery(list, { limit: paging.limit }), {
    as: 'staff',
    within: REPORT_WITHIN,
    keep: true,
  });

  // The rows stay while a search or filter is on its way, but never under another period.
  const [answered, setAnswered] = useState({ data, period });
  if (answered.data !== data) setAnswered({ data, period });
  const report = !failed && answered.period === period ? data : undefined;

  /** Every invoice that the choice matches, also those of pages not yet shown. */
  const everyInvoice = async () =>
    (report?.truncated ? await readAllRows<ProfitInvoicesReport>(INVOICES, query) : report)?.rows;

  return {
    report,
    everyInvoice,
    state: stateOf({ data: report, failed }, ({ counts }) => counts.all === 0),
    refresh,
    filter,
    setFilter: (filter: string) => setAddress({ filter }),
    ...choice,
    choose: (change: Partial<typeof choice>) => setChoice(before => ({ ...before, ...change })),
    paging: {
      shown: report?.rows.length ?? 0,
      more: report?.truncated === true && report.rows.length < MOST,
      busy: (report?.rows.length ?? 0) < paging.limit,
      onMore: () => setPaging({ list, limit: Math.min(MOST, paging.limit + PAGE) }),
    },
  };
}

export type ProfitInvoices = ReturnType<typeof useProfitInvoices>;
