import { useMemo, useState } from 'react';
import type { MenuProduct } from '../../../shared/catalog/products';
import type { Category } from '../../../shared/categories';
import type { ModifierGroup } from '../../../shared/optionGroups';
import type { Reply } from '../../app/api';
import { useLoad } from '../../app/reading/useLoad';
import { asWaiter, useCached, waiter } from '../session';

export type Menu = { products: MenuProduct[]; categories: Category[] };

export function useMenu(withOptions: boolean) {
  const products = useLoad<MenuProduct[]>('/api/products', asWaiter);
  const categories = useLoad<Category[]>('/api/categories', asWaiter);
  const optionIds = useLoad<string[]>(withOptions ? '/api/modifiers/product-ids' : null, asWaiter);
  const [underWay] = useState(() => new Map<string, Promise<Reply<ModifierGroup[]>>>());
  const fresh = useMemo(
    () => products.data && categories.data && { products: products.data, categories: categories.data },
    [products.data, categories.data],
  );

  /** Nothing when they could not be read. While it is not known which dishes have options, each is asked about. */
  async function optionGroupsOf({ id }: MenuProduct): Promise<ModifierGroup[] | undefined> {
    if (!withOptions || optionIds.data?.map(String).includes(String(id)) === false) return [];
    // Whoever taps a dish again, as nothing has opened yet, gets the same answer at the same time.
    const asked =
      underWay.get(id) ?? waiter.get<ModifierGroup[]>(`/api/products/${encodeURIComponent(id)}/modifiers`);
    underWay.set(id, asked);
    const reply = await asked;
    underWay.delete(id);
    return reply.ok ? reply.data : undefined;
  }

  return {
    menu: useCached<Menu>('tavlin_waiter_menu_cache', fresh),
    failed: products.failed || categories.failed,
    reloadMenu: () => Promise.all([products, categories, optionIds].map(load => load.refresh())),
    optionGroupsOf,
  };
}
