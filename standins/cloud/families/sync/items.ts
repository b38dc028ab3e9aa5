import { insertValues } from '../../../../server/db/row';
import type { InventoryRow } from '../../../../server/db/rows';
import { readText } from '../../../../server/http/body';
import { parseJson } from '../../../../shared/json';
import { convertQuantity, unitFactor } from '../../../../shared/units';
import { db } from '../../database/handle';
import { locationsHolding } from '../sharedItems';

/*
 * A desktop may have an id of its own for a stock item that other locations hold too, because each side has added it by
 * itself. It may also count grams where they count kilos. `desktop_items` notes both when the desktop sends the item.
 * What comes from the desktop and what goes to it is translated on the way, so all other code here knows one id and one
 * unit.
 */

type Fields = Record<string, unknown>;

/** What the reader calls an item. The units are empty where both sides count in the same. */
type Term = { id: string; unit: string | null; written: string | null };
type Terms = Map<string, Term>;

async function termsOf(desktop: string, columns: string): Promise<Terms> {
  const noted = await db.all<Term & { word: string }>(
    `SELECT ${columns}
       FROM desktop_items AS own LEFT JOIN inventory AS item ON item.id = own.item AND own.unit <> ''
      WHERE own.desktop = ?`,
    desktop,
  );
  return new Map(noted.map(term => [term.word, term]));
}

const AMOUNTS = ['quantity', 'served_qty', 'output_qty', 'min_level', 'par_level'];

/** Translates an item, or what names items, such as a recipe. */
const translate = <Data>(data: Data, terms: Terms): Data =>
  JSON.parse(JSON.stringify(data), (name, part) => {
    if (name === 'consumed') return JSON.stringify(translate(parseJson(part), terms));
    for (const key of ['id', 'inventory_id', 'output_inventory_id']) {
      const term = terms.get(part?.[key]);
      if (!term) continue;
      const { id, unit, written } = term;
      part[key] = id;
      // Papers name the unit of each line, and keep it.
      if (!unit || (key !== 'id' && 'unit' in part)) continue;
      for (const amount of AMOUNTS)
        if (part[amount]) part[amount] = convertQuantity(unit, part[amount], written);
      if (part.avg_cost) part.avg_cost = convertQuantity(written, part.avg_cost, unit);
      if (key === 'id') part.unit = unit;
    }
    return part;
  });

/** Translates what is sent to a desktop. */
export async function forDesktop<Data>(desktop: string, data: Data): Promise<Data> {
  return translate(data, await termsOf(desktop, 'own.item AS word, own.id, own.unit, item.unit AS written'));
}

/** Translates the rows that a desktop sends, in their order. */
export async function fromDesktop(desktop: string) {
  const terms = await termsOf(desktop, 'own.id AS word, own.item AS id, item.unit, own.unit AS written');
  return async <Data extends Fields | null>(entity: string, id: string, data: Data) => {
    if (entity !== 'inventory') return { id, data: translate(data, terms) };
    if (data) await noteItem(desktop, id, data, terms);
    return translate({ id, data: data && { ...data, id } }, terms);
  };
}

/**
 * Notes by which id and in which unit a desktop has an item. One that is new here may be known by its name. What no
 * other location holds is counted here as at the desktop.
 */
async function noteItem(desktop: string, id: string, { name, unit }: Fields, terms: Terms): Promise<void> {
  const former = terms.get(id) ?? { id, written: '' };
  const item = await db.get<InventoryRow>('SELECT * FROM item_known_as(?, ?)', [former.id, readText(name)]);
  if (!item) return;
  const isOther = (unitFactor(unit, item.unit) ?? 1) !== 1 && (await locationsHolding(item.id)).length > 1;
  const written = isOther ? readText(unit) : '';
  if (former.id === item.id && former.written === written) return;
  terms.set(id, { id: item.id, unit: written && item.unit, written });
  const ids = [desktop, id, item.id];
  await db.run('DELETE FROM desktop_items WHERE desktop = ? AND (id = ? OR item = ?)', ids);
  await insertValues(db, 'desktop_items', { desktop, id, item: item.id, unit: written });
}
