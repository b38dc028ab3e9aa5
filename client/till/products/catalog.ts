import { api, type Reply } from '../../app/api';
import { createStore, useStore } from '../../app/store';
import { normalizeHexColor } from '../../ui/categoryLook';
import type { Product } from '../product';
import { ALL } from './menuTabs';

export type Category = { name: string; color?: string | null; icon?: string | null };

type Counts = { total: number; by_category: Record<string, number> };

export type Catalog = {
  /** The whole menu, or the pages that have been opened. */
  products: Product[];
  categories: Category[];
  counts?: Counts;
  /** There is too much to hold: products come by the page, and the server searches. */
  paged: boolean;
  /** `products` are all there are. */
  whole: boolean;
  hasMore: boolean;
  loading: boolean;
  loadingMore: boolean;
  failed: boolean;
};

/** A larger catalog comes by the page. */
const LARGE_CATALOG_THRESHOLD = 300;
const PRODUCT_PAGE_SIZE = 50;
const LONGEST_PAGE = 200;
/** Who comes back to the page this soon after a read finds the same. */
export const REST = 15_000;
const ANSWER_WITHIN = 30_000;

const ask = <T>(path: string) => api.get<T>(path, { within: ANSWER_WITHIN });

export const productsPageUrl = (category: string, limit: number, offset: number): string =>
  `/api/products?${new URLSearchParams({
    limit: String(limit),
    offset: String(offset),
    ...(category && category !== ALL && { category }),
  })}`;

/** The products as this page knows them. They stay while the cashier looks at another page. */
function createCatalog() {
  const store = createStore<Catalog>({
    products: [],
    categories: [],
    paged: false,
    whole: false,
    hasMore: false,
    loading: true,
    loadingMore: false,
    failed: false,
  });
  const change = (part: Partial<Catalog>) => store.set({ ...store.get(), ...part });

  let tab = ALL;
  let latestPage = 0;
  let running = false;
  let oneMore: boolean | undefined;
  let refreshedAt = Number.NEGATIVE_INFINITY;

  async function loadFirstPage() {
    const mine = ++latestPage;
    const limit = Math.min(Math.max(store.get().products.length, PRODUCT_PAGE_SIZE), LONGEST_PAGE);
    change({ loading: true });
    const reply = await ask<Product[]>(productsPageUrl(tab, limit, 0));
    if (mine === latestPage) take(reply, limit);
  }

  /** What was there stays when there is no proper answer. */
  function take(reply: Reply<Product[]>, limit = Number.POSITIVE_INFINITY) {
    if (!reply.ok || !Array.isArray(reply.data)) return change({ loading: false, failed: true });
    change({
      products: withoutNews(store.get().products, reply.data),
      whole: limit === Number.POSITIVE_INFINITY,
      hasMore: reply.data.length === limit,
      loading: false,
      failed: false,
    });
  }

  async function load(supermarket: boolean) {
    const [counts, categories] = await Promise.all([
      ask<Counts>('/api/products/counts'),
      ask<Category[]>('/api/categories'),
    ]);
    if (!categories.ok || !Array.isArray(categories.data)) return change({ loading: false, failed: true });
    const total = counts.ok ? counts.data?.total : undefined;
    const paged = typeof total === 'number' ? total > LARGE_CATALOG_THRESHOLD : supermarket;
    change({ categories: categories.data, counts: counts.ok ? counts.data : undefined, paged });
    if (paged) return loadFirstPage();
    latestPage++; // a page that is still on its way would replace the whole menu
    take(await ask<Product[]>('/api/products'));
  }

  return {
    get: store.get,
    subscribe: store.subscribe,

    /** What was asked less than 15 seconds ago is not asked again, unless something is known to have changed. */
    async refresh(supermarket: boolean, { force = false } = {}): Promise<void> {
      if (running) {
        if (force) oneMore = supermarket;
        return;
      }
      if (!force && performance.now() - refreshedAt < REST) return;
      running = true;
      await load(supermarket);
      running = false;
      refreshedAt = performance.now();
      const next = oneMore;
      oneMore = undefined;
      if (next !== undefined) await this.refresh(next, { force: true });
    },

    openTab(category: string): void {
      if (category === tab) return;
      tab = category;
      if (store.get().paged) loadFirstPage();
    },

    async showMore(): Promise<void> {
      const { products, loading, loadingMore } = store.get();
      if (loading || loadingMore) return;
      const page = latestPage;
      change({ loadingMore: true });
      const reply = await ask<Product[]>(productsPageUrl(tab, PRODUCT_PAGE_SIZE, products.length));
      change({ loadingMore: false });
      // Another tab was opened meanwhile, and this page does not belong to it.
      if (page !== latestPage || !reply.ok || !Array.isArray(reply.data)) return;
      change({
        products: [...store.get().products, ...reply.data],
        hasMore: reply.data.length === PRODUCT_PAGE_SIZE,
      });
    },
  };
}

/** The old products wherever nothing is new, so that a refresh draws only the cards that differ. */
function withoutNews(old: Product[], loaded: Product[]): Product[] {
  const known = new Map(old.map(product => [product.id, product]));
  const products = loaded.map(product => {
    const before = known.get(product.id);
    return before && isSame(before, product) ? before : product;
  });
  const unchanged = products.length === old.length && products.every((product, at) => product === old[at]);
  return unchanged ? old : products;
}

function isSame(one: object, other: object): boolean {
  const fields = Object.entries(one);
  if (fields.length !== Object.keys(other).length) return false;
  return fields.every(([name, value]) => {
    const next = other[name as keyof typeof other] as unknown;
    return value === next || (isRecord(value) && isRecord(next) && isSame(value, next));
  });
}

const isRecord = (value: unknown): value is object => typeof value === 'object' && value !== null;

export const catalog = createCatalog();
export const useCatalog = (): Catalog => useStore(catalog);

/** '' for a category without one. */
export const categoryColor = (category: string): string =>
  normalizeHexColor(catalog.get().categories.find(({ name }) => name === category)?.color);
