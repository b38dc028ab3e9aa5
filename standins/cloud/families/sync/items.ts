import { inTransaction } from '../../../../server/db/contract';
import { readText } from '../../../../server/http/body';
import { parseJson } from '../../../../shared/json';
import { numberOf } from '../../../../shared/money/fils';
import { convertQuantity, NO_UNIT, unitFactor } from '../../../../shared/units';
import { asBranch, db, lockBusiness } from '../../database/handle';

/*
 * A desktop may have an id of its own for a stock item that other locations hold too, because each side has added it by
 * itself. It may also count grams where they count kilos. `desktop_items` notes both when the desktop sends the item.
 * What comes from the desktop and what goes to it is translated on the way, so all other code here knows one id and one
 * unit.
 */

type Fields = Record<string, unknown>;
/** Whether the owner has edited a row in the web that the desktop has not heard of yet. */
type IsEdited = (entity: string, id: string) => boolean;

/** What the reader calls an item. The units are empty where both sides count in the same. */
type Term = { id: string; unit: string | null; written: string | null };
type Terms = Map<string, Term>;

async function termsOf(desktop: string, columns: string): Promise<Terms> {
  // All locations count an item in one unit, and the desktop's own may have no row of it at present.
  const noted = await asBranch('', () =>
    db.all<Term & { word: string }>(
      `SELECT ${columns}
         FROM (SELECT id, item, unit,
                      (SELECT MIN(unit) FROM inventory WHERE id = own.item AND own.unit <> '') AS unit_here
                 FROM desktop_items AS own WHERE desktop = ?) AS note`,
      desktop,
    ),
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
  return translate(data, await termsOf(desktop, 'item AS word, id, unit, unit_here AS written'));
}

/** Translates the rows that a desktop sends. `items` are the stock items among them. */
export async function fromDesktop(desktop: string, items: Fields[], isEdited: IsEdited) {
  const read = () => termsOf(desktop, 'id AS word, item AS id, unit_here AS unit, unit AS written');
  if (items.length > 0) await noteItems(desktop, items, await read(), isEdited);
  const terms = await read();
  return <Data extends Fields | null>(id: string, data: Data) =>
    translate({ id, data: data && { ...data, id } }, terms);
}

/**
 * Notes by which id and in which unit a desktop has these items. One that is new here may be known by the name that
 * the desktop last gave it, or else by its name here.
 */
const noteItems = (desktop: string, items: Fields[], terms: Terms, isEdited: IsEdited): Promise<void> =>
  inTransaction(db, async tx => {
    await lockBusiness(tx, 'desktop_items');
    const idOf = ({ id }: Fields) => terms.get(readText(id))?.id ?? readText(id);
    const held = await tx.all<{ id: string; name: string; unit: string }>(
      `SELECT item.id, MIN(item.unit) AS unit,
              COALESCE((SELECT CAST(data AS jsonb) ->> 'name' FROM mirror
                         WHERE desktop = ? AND entity = 'inventory' AND entity_id = item.id), MIN(item.name)) AS name
         FROM stock_matrix_rows() AS item JOIN branches ON branches.id = item.branch_id
        WHERE CASE catalog_mode WHEN 'independent' THEN branches.id ELSE '' END = app_catalog_branch()
        GROUP BY item.id`,
      desktop,
    );
    const byId = new Map(held.map(item => [item.id, item]));
    // The desktop may have given another item a new name, and its former one to this item.
    const told = new Set(items.map(idOf));
    const byName = new Map(
      held.filter(({ id }) => !told.has(id)).map(item => [item.name.toLowerCase(), item]),
    );
    const added: object[] = [];
    const notes = items.flatMap(sent => {
      const item = byId.get(idOf(sent)) ?? byName.get(readText(sent.name).toLowerCase());
      // One that the owner has just deleted here stays deleted, unless the branch has goods of it, which would be lost.
      if (!item && (numberOf(sent.quantity) > 0 || !isEdited('inventory', idOf(sent)))) {
        const [name, unit] = [readText(sent.name), readText(sent.unit) || NO_UNIT];
        added.push({ id: idOf(sent), name, unit, quantity: numberOf(sent.quantity) });
      }
      const isOther = item && (unitFactor(sent.unit, item.unit) ?? 1) !== 1;
      return item ? { id: readText(sent.id), item: item.id, unit: isOther ? readText(sent.unit) : '' } : [];
    });
    const note = 'jsonb_to_recordset(CAST(? AS jsonb)) AS note (id text, item text, unit text)';
    const list = JSON.stringify(notes);
    await tx.run(
      `DELETE FROM desktop_items
        WHERE desktop = ? AND (id IN (SELECT note.id FROM ${note}) OR item IN (SELECT note.item FROM ${note}))`,
      [desktop, list, list],
    );
    await tx.run(
      `INSERT INTO desktop_items (desktop, id, item, unit)
       SELECT ?, id, item, unit FROM ${note} WHERE id <> item OR unit <> ''`,
      [desktop, list],
    );
    if (added.length === 0) return;
    // All locations get the new items at once, because another branch's computer may be about to send the same ones.
    await tx.run(
      `INSERT INTO inventory (id, name, unit, quantity, lastUpdated)
       SELECT id, name, unit, quantity, ''
         FROM jsonb_to_recordset(CAST(? AS jsonb)) AS item (id text, name text, unit text, quantity double precision)
           ON CONFLICT DO NOTHING`,
      JSON.stringify(added),
    );
    for (const { id } of await tx.all<{ id: string }>('SELECT id FROM branches WHERE id <> ?', desktop))
      await db.seedBranchInventory(id);
  });
