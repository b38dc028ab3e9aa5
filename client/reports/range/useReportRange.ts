import { useMemo } from 'react';
import type { ReportQuery } from '../../../shared/reports/query';
import { useToday } from '../../app/reading/useToday';
import { useFilters } from '../../office/useFilters';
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
  const [{ from, to, ...address }, setAddress] = useFilters({ preset: '', from: '', to: '', cmp: '' });
  const preset = address.preset || 'last30';
  const compare = address.cmp === '1';
  // A page that stays open past midnight moves on with its preset.
  const today = useToday();
  const period = useMemo(() => windowOf({ preset, from, to }, today), [preset, from, to, today]);
  const query = useMemo(() => windowQuery(period, compare), [period, compare]);

  const setCustom = (from: string, to: string) => setAddress({ preset: 'custom', from, to });
  return {
    ...period,
    preset,
    compare,
    query,
    setCustom,
    setPreset: id =>
      id === 'custom'
        ? setCustom(formatYmd(period.from), formatYmd(period.to))
        : setAddress({ preset: id, from: '', to: '' }),
    setCompare: on => setAddress({ cmp: on ? '1' : '' }),
  };
}
