import type { Driver } from './contract';

/** Does a piece of work once in the life of a file. The caller's transaction holds the work and its mark together. */
export async function oncePerFile(db: Driver, key: string, work: () => Promise<unknown>): Promise<void> {
  if (await db.get('SELECT key FROM sync_markers WHERE key = ?', key)) return;
  await work();
  await db.run(
    "INSERT OR IGNORE INTO sync_markers (key, done_at) VALUES (?, datetime('now', '+0 seconds'))",
    key,
  );
}
