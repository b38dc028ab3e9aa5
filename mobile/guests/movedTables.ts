import type { Driver } from '../../server/db/contract';
import { readText, type Sent } from '../../server/http/body';
import type { Envelopes } from '../../shared/envelopes';
import { parseJsonObject } from '../../shared/json';

type Seat = { table_id: string; table_name: string };
type Guest = Seat & { placed_at: string };
type Moved = Envelopes['table_move'] & Envelopes['round_add'];
type SeatChange = { at: string; from: string; to: Seat };

/**
 * The cloud hears of a move or a merge with the next push. Until then its guests still sit where they sat: this
 * tells where that is by now.
 */
export async function seatsByNow(db: Driver): Promise<<G extends Guest>(guest: G) => G> {
  const changes = await seatChanges(db);
  return guest => {
    let now = guest;
    for (const { at, from, to } of changes) {
      const satThere = from !== '' && now?.table_id === from;
      if (satThere && !(Date.parse(now.placed_at) > Date.parse(at))) now = { ...now, ...to };
    }
    return now;
  };
}

async function seatChanges(db: Driver): Promise<SeatChange[]> {
  const waiting = await db.all<{ order_id: string; payload: string; created_at: string }>(
    `SELECT order_id, payload, created_at FROM ledger_events
      WHERE pushed_at IS NULL AND (kind = 'table_move' OR (kind = 'round_add' AND event_id LIKE '%:merge:%'))
      ORDER BY seq`,
  );
  return Promise.all(
    waiting.map(async ({ order_id, payload, created_at }) => {
      const at = `${created_at}Z`;
      const { merged_from, from_table_id, to_table_id, to_table_name }: Sent<Moved> =
        parseJsonObject(payload);
      if (!merged_from) {
        const to = { table_id: readText(to_table_id), table_name: readText(to_table_name) };
        return { at, from: readText(from_table_id), to };
      }
      const [source, target] = await Promise.all([seatOf(db, readText(merged_from)), seatOf(db, order_id)]);
      return { at, from: source.table_id, to: target };
    }),
  );
}

async function seatOf(db: Driver, orderId: string): Promise<Seat> {
  const order = await db.get<Seat>('SELECT table_id, table_name FROM orders WHERE id = ?', orderId);
  return { table_id: order?.table_id ?? '', table_name: order?.table_name ?? '' };
}
