import { useCallback, useState } from 'react';
import { formatYmd } from '../../ui/format';
import { useComingBack } from './useComingBack';
import { useEvery } from './useEvery';

/** The shop's day, for a part that is drawn anew when it changes. */
export function useToday(): string {
  const [today, setToday] = useState(() => formatYmd(new Date()));
  const look = useCallback(() => setToday(formatYmd(new Date())), []);
  useEvery(30_000, look);
  useComingBack(look);
  return today;
}
