import type { Transaction } from './contract';

/** Does a piece of work once in the life of a file. */
export async function oncePerFile(
  tx: Transaction,
  key: string,
  work: (tx: Transaction) => Promise<unknown>,
): Promise<void> {
  if (await tx.get('SELECT key FROM sync_markers WHERE key = ?', key)) return;
  await work(tx);
  await tx.run(
    "INSERT OR IGNORE INTO sync_markers (key, done_at) VALUES (?, datetime('now', '+0 seconds'))",
    key,
  );
}
