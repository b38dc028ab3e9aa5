import { useMemo } from 'react';
import { useLocation, useSearchParams } from 'react-router';
import type { ReportQuery } from '../../../shared/reports/query';
import { useToday } from '../../app/reading/useToday';
import { formatYmd } from '../../ui/format';
import { type ReportWindow, windowOf, windowQuery } from './reportRange';

export type ReportRange = ReportWindow & {
  preset: string;
  compare: boolean;
  /** What each request of the report carries; a page adds its own values. */
  query: ReportQuery;
  setPreset: (preset: string) => void;
  setCustom: (from: string, to: string) => void;
  setCompare: (on: boolean) => void;
};

/** The period of a report. It lives in the address, so a reload or a link to the next report keeps it. */
export function useReportRange(): ReportRange {
  const [address, setAddress] = useSearchParams();
  const { state } = useLocation();
  const preset = address.get('preset') || 'last30';
  const [from, to] = [address.get('from'), address.get('to')];
  const compare = address.get('cmp') === '1';
  // A page that stays open past midnight moves on with its preset.
  const today = useToday();
  const period = useMemo(() => windowOf({ preset, from, to }, today), [preset, from, to, today]);
  const query = useMemo(() => windowQuery(period, compare), [period, compare]);

  function write(change: Record<string, string>) {
    // From the address itself: `address` does not know a change made since this render.
    const next = new URLSearchParams(location.search);
    for (const [name, value] of Object.entries(change)) value ? next.set(name, value) : next.delete(name);
    setAddress(next, { replace: true, state });
  }

  const setCustom = (from: string, to: string) => write({ preset: 'custom', from, to });
  return {
    ...period,
    preset,
    compare,
    query,
    setCustom,
    setPreset: id =>
      id === 'custom'
        ? setCustom(formatYmd(period.from), formatYmd(period.to))
        : write({ preset: id, from: '', to: '' }),
    setCompare: on => write({ cmp: on ? '1' : '' }),
  };
}
