import { randomInt } from 'node:crypto';
import { categoryMeant, UNCATEGORIZED } from '../../../shared/categories';
import { groupedBy } from '../../../shared/groupedBy';
import { nowMs } from '../../clock';
import { insertMany, type NumericChange, updateGrouped, updateNumericById } from '../../db/bulk';
import type { Transaction } from '../../db/contract';
import type { ProductRow } from '../../db/rows';
import { httpError } from '../../http/errors';
import { repriceChannels, setDefaultPrices } from '../../money/productPrices';
import { branchScope, type ScopedProduct } from '../branches';
import { categoryNames } from '../categoryNames';
import { type ProductImportRow, unitsInCase } from './bodies';

export type ProductPrice = { id: string; price: number };

export type StoredProduct = Pick<
  ProductRow,
  'id' | 'name' | 'barcode' | 'case_barcode' | 'price' | 'category' | 'case_size' | 'low_stock_threshold'
>;

type Numbers = 'price' | 'case_size' | 'low_stock_threshold';

type SheetKind = {
  menu: boolean;
  isCount: boolean;
  /** A branch that prices for itself reads the sheet: it sees its own prices, and changes nothing that others share. */
  inBranch?: boolean;
};

/**
 * The products and categories of the shop, changed in memory and written in a few statements. A `menu` has
 * names and prices alone, and its products are also known by their names. A count may be read again, so its goods
 * without a barcode are known by their name in their category.
 */
export async function openCatalogSheet(tx: Transaction, { menu, isCount, inBranch }: SheetKind) {
  const products = await storedProducts(tx, inBranch);
  const byBarcode = new Map(products.map(product => [product.barcode, product]));
  const cartons = new Set(products.map(product => product.case_barcode));
  const byName = new Map(products.map(product => [product.name.trim().toLowerCase(), product]));
  const names = await categoryNames(tx);
  const meant = new Map<string, string>();
  const freshId = idMaker();

  const newCategories: string[] = [];
  const newProducts: StoredProduct[] = [];
  const moved = new Map<string, string>();
  const changed: Record<Numbers, Map<string, number>> = {
    price: new Map(),
    case_size: new Map(),
    low_stock_threshold: new Map(),
  };

  function categoryNamed(written: string): string {
    const name = meant.get(written) ?? categoryMeant(written, names);
    meant.set(written, name);
    return name;
  }

  /** The category of that name, which is made when there is none. */
  function categoryOf(written: string): string {
    const name = categoryNamed(written);
    if (!names.includes(name)) {
      names.push(name);
      newCategories.push(name);
    }
    return name;
  }

  const keyInCategory = ({ name, category }: Pick<StoredProduct, 'name' | 'category'>) =>
    `name ${name.trim()} in ${categoryNamed(category || UNCATEGORIZED)}`;
  const namesakes = groupedBy(isCount && !menu ? products : [], ({ name }) => name.trim());

  /** A row that names no category means the only product of its name, wherever the owner has put it since. */
  function keyWithoutBarcode(row: ProductImportRow): string {
    const [product, ...others] = (!row.category && namesakes.get(row.name)) || [];
    return keyInCategory(product && others.length === 0 ? product : row);
  }

  // Of two, the one that has no barcode either.
  const byKey = new Map(
    isCount && !menu
      ? [...products.filter(({ barcode }) => barcode), ...products.filter(({ barcode }) => !barcode)].map(
          product => [keyInCategory(product), product],
        )
      : [],
  );

  function setNumber(product: StoredProduct, column: Numbers, value: number): boolean {
    if (product[column] === value) return false;
    product[column] = value;
    changed[column].set(product.id, value);
    return true;
  }

  return {
    /** By what a row is known: of two rows that share any of it the second one is left out. */
    keysOf(row: ProductImportRow): string[] {
      const { barcode, name } = row;
      const keys = barcode ? [`barcode ${barcode}`] : [];
      if (menu) keys.push(`name ${name.toLowerCase()}`);
      else if (isCount && !barcode) keys.push(keyWithoutBarcode(row));
      return keys;
    },

    /** The product that a row is about. */
    find(row: ProductImportRow): StoredProduct | undefined {
      const { barcode, name } = row;
      if (!barcode) return menu ? byName.get(name.toLowerCase()) : byKey.get(keyWithoutBarcode(row));
      const product = byBarcode.get(barcode);
      if (!product && cartons.has(barcode)) {
        throw httpError(409, 'Barcode already used by another product.');
      }
      return product;
    },

    add({ name, barcode, price, category, caseSize, lowStock }: ProductImportRow): StoredProduct {
      const product = {
        id: freshId(),
        name,
        barcode,
        case_barcode: null,
        price,
        category: categoryOf(category || UNCATEGORIZED),
        case_size: menu ? null : unitsInCase(caseSize),
        low_stock_threshold: menu ? null : lowStock,
      };
      newProducts.push(product);
      return product;
    },

    /** Takes over what the row tells; a cell that was left empty changes nothing. Tells whether any of it was news. */
    change(product: StoredProduct, { price, category, caseSize, lowStock }: ProductImportRow): boolean {
      const news = [setNumber(product, 'price', price)];
      if (inBranch) return news.includes(true);
      if (category && categoryOf(category) !== product.category) {
        product.category = categoryOf(category);
        moved.set(product.id, product.category);
        news.push(true);
      }
      if (!menu && lowStock !== null) news.push(setNumber(product, 'low_stock_threshold', lowStock));
      if (!menu && caseSize !== null) news.push(setNumber(product, 'case_size', unitsInCase(caseSize)));
      return news.includes(true);
    },

    /** Gives the prices that the branch is to keep for itself, and every product that is new or another one now. */
    async write(): Promise<{ ownPrices: ProductPrice[]; productIds: string[] }> {
      const ownPrices = inBranch ? [...changed.price] : [];
      if (inBranch) changed.price.clear();
      await insertMany(
        tx,
        'INSERT INTO categories (id, name)',
        newCategories.map(name => [freshId(), name]),
      );
      await insertMany(
        tx,
        `INSERT INTO products
           (id, name, description, price, category, image, barcode, low_stock_threshold, case_size)`,
        newProducts.map(({ id, name, price, category, barcode, low_stock_threshold, case_size }) => [
          id,
          name,
          '',
          price,
          category,
          '',
          barcode,
          low_stock_threshold,
          case_size,
        ]),
      );
      if (menu) await setDefaultPrices(tx, newProducts);

      await repriceChannels(tx, [...changed.price]);
      for (const [column, values] of Object.entries(changed)) {
        await updateNumericById(tx, 'products', `${column} = {CASE}`, [...values] as NumericChange[]);
      }
      await updateGrouped(
        tx,
        values => ({ sql: 'UPDATE products SET category = ?', params: values }),
        [...moved].map(([id, category]) => ({ id, values: [category] })),
      );
      const news = [...Object.values(changed).flatMap(values => [...values.keys()]), ...moved.keys()];
      return {
        ownPrices: ownPrices.map(([id, price]) => ({ id, price })),
        productIds: [...newProducts.map(({ id }) => id), ...new Set(news)],
      };
    },
  };
}

async function storedProducts(tx: Transaction, inBranch = false): Promise<StoredProduct[]> {
  const { join, select } = await branchScope(tx);
  const products = await tx.all<StoredProduct & Pick<ScopedProduct, 'branch_price'>>(
    `SELECT products.id, products.name, products.barcode, products.case_barcode, products.price,
            products.category, products.case_size, products.low_stock_threshold${select}
       FROM products${join}`,
  );
  return products.map(({ branch_price, ...product }) =>
    inBranch ? { ...product, price: branch_price ?? product.price } : product,
  );
}

/** Thousands of ids are made within one millisecond; the counter keeps them apart. */
function idMaker(): () => string {
  let made = 0;
  return () => `${nowMs()}${String(randomInt(1e9)).padStart(9, '0')}${made++}`;
}
