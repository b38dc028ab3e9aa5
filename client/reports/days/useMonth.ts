import { useEffect, useState } from 'react';
import type { BusinessDayFigures } from '../../../shared/reports/drawer';
import { isWebEdition } from '../../app/webSession';
import { useFilters, withQuery } from '../../office/useFilters';
import { fetchBranches } from '../../office/web/locations';
import { formatYmd } from '../../ui/format';

/** The calendar month that the address names, else the current one. */
export function useMonth() {
  const [address, setAddress] = useFilters({ month: '' });
  const current = formatYmd(new Date()).slice(0, 7);
  const month = /^\d{4}-(0[1-9]|1[0-2])$/.test(address.month) ? address.month : current;
  const [year, number] = month.split('-').map(Number);
  const [from, to] = [number - 1, number].map(index => new Date(year, index, 1).toISOString());
  return {
    month,
    current,
    path: withQuery('/api/reports/business-days', { from, to }),
    setMonth: (month: string) => setAddress({ month }),
  };
}

export type BranchOf = (day: BusinessDayFigures) => string;

/** Names a day's branch; missing unless the days are of several. */
export function useBranchOf(days: BusinessDayFigures[] = []): BranchOf | undefined {
  const several = new Set(days.map(({ day }) => day.branch_id).filter(Boolean)).size > 1;
  const [branches, setBranches] = useState<{ id: string; name: string }[]>([]);
  useEffect(() => {
    if (several && isWebEdition()) fetchBranches().then(reply => reply.ok && setBranches(reply.data));
  }, [several]);
  if (!several) return undefined;
  return ({ day }) => branches.find(({ id }) => id === day.branch_id)?.name || day.branch_id || '—';
}
