import { useLocations } from '../../office/web/useLocations';

/** Only the cloud's days have a branch. */
type Day = { id: string; branch_id?: string | null };

export type BranchOf = (day: Day) => string;

/** Names a day's branch; missing unless the days are of several. */
export function useBranchOf(days: Day[] = []): BranchOf | undefined {
  const several = new Set(days.map(day => day.branch_id).filter(Boolean)).size > 1;
  const locations = useLocations();
  if (!several) return undefined;
  return day => locations.find(({ id }) => id === day.branch_id)?.name || day.branch_id || '—';
}
