import {
  type BranchCatalogChange,
  type BranchCatalogPage,
  type BranchCatalogRow,
  MOST_BRANCH_CHANGES,
} from '../../../shared/web/branchCatalog';
import type { Reply } from '../../app/api';
import { moneyText, readNumber } from '../../ui/typed';

/** What can be changed of a cell; its price is the text as typed. */
type Shown = { price: string; available: boolean };

/** A cell as the grid shows it. Only what was `changed` is saved: another owner may be changing the rest. */
export type Cell = Shown & { branch_id: string; product_id: string; name: string; changed: Partial<Shown> };

/** The edited cells, in the order in which each was first edited. */
export type Pending = ReadonlyMap<string, Cell>;

const keyOf = ({ branch_id, product_id }: Pick<Cell, 'branch_id' | 'product_id'>) =>
  JSON.stringify([branch_id, product_id]);

export function cellOf(pending: Pending, row: BranchCatalogRow, branch_id: string) {
  const place = { branch_id, product_id: row.id };
  const edited = pending.get(keyOf(place));
  const { price = null, available = true } = row.cells[branch_id] ?? {};
  return {
    cell: edited ?? { ...place, name: row.name, price: moneyText(price), available, changed: {} },
    edited: !!edited,
  };
}

export const changedCell = (cell: Cell, change: Partial<Shown>): Cell => ({
  ...cell,
  ...change,
  changed: { ...cell.changed, ...change },
});

export const withEdit = (pending: Pending, cell: Cell): Pending => new Map(pending).set(keyOf(cell), cell);

/** Every edit makes a new cell, so one that was edited since it was sent stays. */
export const withoutSent = (pending: Pending, sent: Pending): Pending =>
  new Map([...pending].filter(([key, cell]) => sent.get(key) !== cell));

export function isMistyped({ price }: Cell): boolean {
  const value = readNumber(price);
  return value !== null && !(value >= 0 && Number(value.toFixed(3)) === value);
}

const changeOf = ({ branch_id, product_id, changed: { price, ...more } }: Cell): BranchCatalogChange => ({
  branch_id,
  product_id,
  ...more,
  ...(price !== undefined && { price: readNumber(price) }),
});

/** Stops at the first slice that fails, and gives its reason; nothing when all were stored. */
export async function sendInSlices(
  pending: Pending,
  send: (changes: BranchCatalogChange[]) => Promise<Reply>,
): Promise<string | undefined> {
  const changes = [...pending.values()].map(changeOf);
  for (let from = 0; from < changes.length; from += MOST_BRANCH_CHANGES) {
    const reply = await send(changes.slice(from, from + MOST_BRANCH_CHANGES));
    if (!reply.ok) return reply.error;
  }
}

/** The page with what was just stored, so that the old prices do not show until it has been read again. */
export function withStored<Page extends BranchCatalogPage>(page: Page, stored: Pending): Page {
  const rows = page.rows.map(row => {
    const cells = { ...row.cells };
    for (const { id } of page.branches) {
      const { cell, edited } = cellOf(stored, row, id);
      if (edited) cells[id] = { price: readNumber(cell.price), available: cell.available };
    }
    return { ...row, cells };
  });
  return { ...page, rows };
}
