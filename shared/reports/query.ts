/**
 * All that reports can be asked for, as it stands in a request's address. Each report takes some of it. A filter that
 * is not named here would be ignored, and the page would show everything.
 */
export type ReportQuery = {
  /** From this moment up to the other, both as ISO times; a report without them takes its last days. */
  from?: string;
  to?: string;
  /** Minutes from the shop's clock to UTC, -180 in Amman. */
  tz?: number;
  /** Also the period before, for growth. */
  compare?: 1;
  /** The dashboard's first and last day, and the month of the cost analysis: `2026-03-08`, `2026-03`. */
  startDate?: string;
  endDate?: string;
  month?: string;
  /** What sales are broken down by, and the category whose products are asked for. */
  dim?: string;
  category?: string;
  /** Whether profit is told of each product or each category, and how long its periods are. */
  by?: string;
  granularity?: string;
  /** Invoices: which, with what in them, in what order. Under `low_pct` a margin is low. */
  filter?: string;
  low_pct?: string;
  q?: string;
  sort?: string;
  dir?: string;
  /** A list's longest, or `rows: 'all'` for a file. */
  limit?: number;
  rows?: 'all';
  /** Stock: days whose use is reckoned with, days until a delivery, days of stock below which to warn. */
  window?: number;
  lead?: number;
  alert?: number;
};
