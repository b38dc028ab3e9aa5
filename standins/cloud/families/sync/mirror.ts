import type { Transaction } from '../../../../server/db/contract';
import { parseJsonObject } from '../../../../shared/json';

type Fields = Record<string, unknown>;
export type Row = { entity: string; entity_id: string; data: Fields | null };

/**
 * Stores a desktop's row in the mirror, and gives what the mirror held before. A deleted customer stays there as null,
 * because the envelope that adds the customer may come later.
 */
export async function keepInMirror(
  tx: Transaction,
  desktop: string,
  { entity, entity_id, data }: Row,
): Promise<Fields | null> {
  const stored = await tx.get<{ data: string }>(
    'DELETE FROM mirror WHERE desktop = ? AND entity = ? AND entity_id = ? RETURNING data',
    [desktop, entity, entity_id],
  );
  const former = stored ? parseJsonObject(stored.data) : null;
  // With its whole catalog, a desktop sends columns that it leaves out otherwise.
  const known = JSON.stringify(data && { ...former, ...data });
  // The catalog, single rows and the owner's edits may come at once.
  if (data || entity === 'customers')
    await tx.run(
      `INSERT INTO mirror (desktop, entity, entity_id, data) VALUES (?, ?, ?, ?)
           ON CONFLICT (business_id, desktop, entity, entity_id) DO UPDATE SET data = excluded.data`,
      [desktop, entity, entity_id, known],
    );
  return former;
}
