import { useEffect, useState } from 'react';
import { api } from '../../app/api';

const FRESH = 60_000;
let last = { ids: [] as string[], at: Number.NEGATIVE_INFINITY };

/** The ids of what sells most, first the most; asked for when their tab is open, and not each time. */
export function useBestSellers(open: boolean): string[] {
  const [ids, setIds] = useState(last.ids);
  useEffect(() => {
    if (!open || (last.ids.length > 0 && performance.now() - last.at < FRESH)) return;
    let left = false;
    api.get<{ id?: unknown }[]>('/api/orders/top-products?limit=12').then(reply => {
      if (left || !reply.ok || !Array.isArray(reply.data)) return;
      last = { ids: reply.data.map(({ id }) => String(id ?? '')).filter(Boolean), at: performance.now() };
      setIds(last.ids);
    });
    return () => {
      left = true;
    };
  }, [open]);
  return ids;
}
