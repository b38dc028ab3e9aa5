import { useDebounced } from '../../app/useDebounced';
import { useLoad } from '../../app/useLoad';
import type { Product } from '../product';

const LEAST = 2;

/** Where the till does not hold the catalog, the server searches it, from two characters on. */
export function useServerSearch(text: string, on = true) {
  const wanted = text.trim();
  const asked = useDebounced(wanted);
  const active = on && wanted.length >= LEAST;
  const path = `/api/products?${new URLSearchParams({ search: asked, limit: '50' })}`;
  // The last results stay until the next are there: a list that comes and goes cannot be tapped.
  const { data, failed, refresh } = useLoad<Product[]>(active && asked.length >= LEAST ? path : null, {
    keep: true,
  });
  return { active, results: active ? data : undefined, failed, refresh };
}
