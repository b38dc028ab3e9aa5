import {
  type BranchCatalogChange,
  type BranchCatalogPage,
  type BranchCatalogRow,
  MOST_BRANCH_CHANGES,
} from '../../../shared/web/branchCatalog';
import type { Reply } from '../../app/api';
import { moneyText, readNumber } from '../../ui/typed';

/** A cell as the grid shows it: its price is the text as typed. */
export type Cell = { branch_id: string; product_id: string; name: string; price: string; available: boolean };

/** The edited cells, in the order in which each was first edited. */
export type Pending = ReadonlyMap<string, Cell>;

const keyOf = ({ branch_id, product_id }: Pick<Cell, 'branch_id' | 'product_id'>) =>
  JSON.stringify([branch_id, product_id]);

export function cellOf(pending: Pending, row: BranchCatalogRow, branch_id: string) {
  const place = { branch_id, product_id: row.id };
  const edited = pending.get(keyOf(place));
  const { price = null, available = true } = row.cells[branch_id] ?? {};
  return {
    cell: edited ?? { ...place, name: row.name, price: moneyText(price), available },
    edited: !!edited,
  };
}

export const withEdit = (pending: Pending, cell: Cell): Pending => new Map(pending).set(keyOf(cell), cell);

/** Every edit makes a new cell, so one that was edited since it was sent stays. */
export const withoutSent = (pending: Pending, sent: Pending): Pending =>
  new Map([...pending].filter(([key, cell]) => sent.get(key) !== cell));

export function isMistyped({ price }: Cell): boolean {
  const value = readNumber(price);
  return value !== null && !(value >= 0 && Number(value.toFixed(3)) === value);
}

const changeOf = ({ branch_id, product_id, price, available }: Cell): BranchCatalogChange => ({
  branch_id,
  product_id,
  price: readNumber(price),
  available,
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
      if (edited) cells[id] = changeOf(cell);
    }
    return { ...row, cells };
  });
  return { ...page, rows };
}
