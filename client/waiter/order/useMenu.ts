import { useMemo } from 'react';
import type { MenuProduct } from '../../../shared/catalog/products';
import type { Category } from '../../../shared/categories';
import type { ModifierGroup } from '../../../shared/optionGroups';
import { useLoad } from '../../app/reading/useLoad';
import { asWaiter, useCached, waiter } from '../session';

export type Menu = { products: MenuProduct[]; categories: Category[] };

export function useMenu(withOptions: boolean) {
  const products = useLoad<MenuProduct[]>('/api/products', asWaiter);
  const categories = useLoad<Category[]>('/api/categories', asWaiter);
  const optionIds = useLoad<string[]>(withOptions ? '/api/modifiers/product-ids' : null, asWaiter);
  const fresh = useMemo(
    () => products.data && categories.data && { products: products.data, categories: categories.data },
    [products.data, categories.data],
  );

  /** Nothing when they could not be read. While it is not known which dishes have options, each is asked about. */
  async function optionGroupsOf({ id }: MenuProduct): Promise<ModifierGroup[] | undefined> {
    if (!withOptions || optionIds.data?.map(String).includes(String(id)) === false) return [];
    const reply = await waiter.get<ModifierGroup[]>(`/api/products/${encodeURIComponent(id)}/modifiers`);
    return reply.ok ? reply.data : undefined;
  }

  return {
    menu: useCached<Menu>('tavlin_waiter_menu_cache', fresh),
    failed: products.failed || categories.failed,
    reloadMenu: () => Promise.all([products, categories, optionIds].map(load => load.refresh())),
    optionGroupsOf,
  };
}
