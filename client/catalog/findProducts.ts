import type { CatalogProduct } from '../../shared/catalog/products';
import { api } from '../app/api';
import { withQuery } from '../office/useFilters';

/** For a search picker, so that its page need not wait for the whole catalog. */
export async function findProducts(search: string, limit = 100): Promise<CatalogProduct[]> {
  const reply = await api.get<CatalogProduct[]>(withQuery('/api/products', { search, limit }), {
    as: 'staff',
  });
  if (!reply.ok) throw new Error(reply.error);
  return reply.data;
}
