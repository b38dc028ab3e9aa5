import type { ImportSummary } from '../../../shared/catalog/imports';
import { r3 } from '../../../shared/money/fils';
import type { Driver } from '../../db/contract';
import { bookStockPurchase, type PurchaseLine, pieces } from '../../expenses/stockPurchase';
import { refuseImplausible } from '../../http/body';
import { httpError } from '../../http/errors';
import { lockStock } from '../../stock/avgCost';
import { openStockSheet } from '../../stock/stockSheet';
import { type ProductImport, type ProductImportRow, unitsInCase } from './bodies';
import { openCatalogSheet, type StoredProduct } from './catalogSheet';

type Outcome = Exclude<keyof ImportSummary, 'errors'>;

/**
 * Brings a whole spreadsheet into the shop. Every row is decided in memory, a bad one is reported and leaves
 * the others alone, and then all is written in a few statements. Returns also the stock items that are new.
 */
export async function importProducts(db: Driver, { rows, mode, menu, purchase }: ProductImport) {
  await lockStock(db);
  const catalog = await openCatalogSheet(db, { menu });
  const stock = menu ? null : await openStockSheet(db);
  const seen = new Set<string>();
  const bought: PurchaseLine[] = [];

  function takeRow(row: ProductImportRow): Outcome {
    const { name, price, barcode } = row;
    if (!name) throw httpError(400, 'Missing product name');
    if (!(price >= 0)) throw httpError(400, 'Invalid or missing sale price');
    if (!menu && [row.caseSize, row.cases, row.costPerCase, row.lowStock].some(Number.isNaN)) {
      throw httpError(400, 'Invalid case size, quantity, cost or threshold');
    }
    if (!menu) refuseImplausible(unitsOf(row), unitCostOf(row));
    const keys = [barcode && `barcode ${barcode}`, menu && `name ${name.toLowerCase()}`].filter(
      Boolean,
    ) as string[];
    if (keys.some(key => seen.has(key))) return 'skippedDuplicates';
    const product = catalog.find(row);
    if (product && mode === 'insert') return 'skippedDuplicates';
    const outcome = product ? changeProduct(product, row) : addProduct(row);
    for (const key of keys) seen.add(key);
    return outcome;
  }

  function addProduct(row: ProductImportRow): Outcome {
    const product = catalog.add(row);
    stock?.receive(product, unitsOf(row), unitCostOf(row));
    noteBought(product, row);
    return 'added';
  }

  function changeProduct(product: StoredProduct, row: ProductImportRow): Outcome {
    // First of all, because it may refuse the row.
    const isStockNews = moveStock(product, row);
    const isNews = catalog.change(product, row);
    noteBought(product, row);
    return isStockNews || isNews ? 'updated' : 'unchanged';
  }

  function moveStock(product: StoredProduct, row: ProductImportRow): boolean {
    const units = unitsOf(row);
    const unitCost = unitCostOf(row);
    if (mode === 'reconcile') {
      const tellsStock = row.cases !== null || unitCost > 0;
      return tellsStock && (stock?.count(product, row.cases === null ? null : units, unitCost) ?? false);
    }
    if (units > 0) stock?.receive(product, units, unitCost);
    return units > 0 && stock !== null;
  }

  function noteBought(product: StoredProduct, row: ProductImportRow): void {
    const units = unitsOf(row);
    if (menu || row.costPerCase === null || units === 0) return;
    const cost = Math.max(0, row.costPerCase) * (row.cases ?? 0);
    bought.push(pieces(product.name, units, cost, stock?.itemIdOf(product)));
  }

  const summary: ImportSummary = { added: 0, updated: 0, unchanged: 0, skippedDuplicates: 0, errors: [] };
  for (const [n, row] of rows.entries()) {
    try {
      summary[takeRow(row)]++;
    } catch (error) {
      summary.errors.push({ row: n + 1, reason: (error as Error).message });
    }
  }

  await catalog.write();
  const newItems = (await stock?.write()) ?? [];
  const amount = r3(bought.reduce((sum, { cost }) => sum + cost, 0));
  if (purchase && amount > 0) {
    await bookStockPurchase(db, { ...purchase, amount, lines: bought, source: 'import' });
  }
  return { summary, newItems };
}

const unitsOf = (row: ProductImportRow) => unitsInCase(row.caseSize) * Math.max(0, row.cases ?? 0);
const unitCostOf = (row: ProductImportRow) => Math.max(0, row.costPerCase ?? 0) / unitsInCase(row.caseSize);
