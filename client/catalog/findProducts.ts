import type { ListedProduct } from '../../shared/catalog/lists';
import { api } from '../app/api';
import { withQuery } from '../office/useFilters';

/** For a search picker, so that its page need not wait for the whole catalog. */
export async function findProducts(search: string, limit = 100): Promise<ListedProduct[]> {
  const reply = await api.get<ListedProduct[]>(withQuery('/api/products', { search, limit }), {
    as: 'staff',
  });
  if (!reply.ok) throw new Error(reply.error);
  return reply.data;
}
