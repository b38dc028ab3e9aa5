import type { Driver } from '../../server/db/contract';
import type { CloudCatalogSnapshot } from '../../shared/snapshot/fields';

const MOST_ERRORS = 100;

type RowError = { kind: string; id: string; reason: string };

/** One apply of a snapshot. */
export type Run = {
  db: Driver;
  snapshot: CloudCatalogSnapshot;
  /** When the cloud was asked for it, in SQLite's form. */
  askedAt: string;
  errors: RowError[];
};

export const reasonOf = (error: unknown) => (error as Error).message.slice(0, 200);

/** Notes a failure and lets the apply go on. Gives whether the work was done. */
export async function attempt({ errors }: Run, kind: string, id: string, work: () => Promise<unknown>) {
  try {
    await work();
    return true;
  } catch (error) {
    if (errors.length < MOST_ERRORS) errors.push({ kind, id, reason: reasonOf(error) });
    return false;
  }
}
