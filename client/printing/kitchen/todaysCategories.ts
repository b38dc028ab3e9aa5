import type { CatalogProduct } from '../../../shared/catalog/products';
import type { PaperLine } from '../../../shared/orders/kitchenLines';
import { api } from '../../app/api';
import { departmentKey } from './departments';
import type { KitchenRouting } from './routing';

/**
 * A category may have been deleted while its dishes were in the cart. They print where their products belong today, and
 * so do the parts of a combo.
 */
export function inTodaysCategories(
  lines: PaperLine[],
  { categories, bindings }: KitchenRouting,
): Promise<PaperLine[]> {
  async function today(category: string | undefined, product: PaperLine['id']) {
    if (!category || !product || bindings.size === 0 || categories.has(departmentKey(category)))
      return category;
    const path = `/api/products/${encodeURIComponent(product)}`;
    const reply = await api.get<CatalogProduct>(path, { within: 5000 });
    return reply.ok ? reply.data.category : category;
  }
  return Promise.all(
    lines.map(async line => ({
      ...line,
      category: line.quickItem ? line.category : await today(line.category, line.id),
      modifiers: await Promise.all(
        (line.modifiers ?? []).map(async part => ({
          ...part,
          product_category: await today(part.product_category, part.product_id),
        })),
      ),
    })),
  );
}
