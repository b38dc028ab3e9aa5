// The demo café used to lie beside the shop, and its backups among the shop's own.
import { existsSync, mkdirSync, readdirSync, renameSync, rmSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { takeTurn } from './setup.mjs';

/**
 * Moves what an earlier version has left there into the café's own folder: of a damaged shop the newest copy takes the
 * place, and that may be the café's. Never in the way of a start.
 */
export async function moveDemoApart(data = 'data') {
  const cafe = join(data, 'demo.db');
  const isAskedFor = resolve(process.env.DB_PATH ?? '') === resolve(cafe);
  if (isAskedFor || !existsSync(cafe)) return;
  const endTurn = takeTurn();
  try {
    const { default: Database } = await import('better-sqlite3');
    if (existsSync(cafe)) moveApart(Database, data);
  } catch (error) {
    console.warn(`The demo café still lies beside the shop: ${error.message}`);
  } finally {
    endTurn();
  }
}

function moveApart(Database, data) {
  const [backups, ofCafe] = [join(data, 'backups'), join(data, 'demo')];
  mkdirSync(join(ofCafe, 'backups'), { recursive: true });
  // A shop may have begun as a copy of the café.
  const shops = databasesIn(data).filter(name => name !== 'demo.db');
  const ids = shops.map(name => installationOf(Database, join(data, name)));
  for (const name of databasesIn(backups)) {
    const id = installationOf(Database, join(backups, name), IS_CAFE);
    if (id && !ids.includes(id)) renameSync(join(backups, name), join(ofCafe, 'backups', name));
  }

  // The café itself last: while it is there, the next start goes on with the rest.
  const connection = new Database(join(data, 'demo.db'), { timeout: 0 });
  try {
    connection.pragma('journal_mode = DELETE'); // one file, and refused while the café is still running
  } finally {
    connection.close();
  }
  rmSync(join(data, 'demo.db.packs'), { force: true }); // reports make it anew
  const name = existsSync(join(ofCafe, 'pos.db')) ? 'former.db' : 'pos.db';
  renameSync(join(data, 'demo.db'), join(ofCafe, name));
}

const databasesIn = folder =>
  existsSync(folder) ? readdirSync(folder).filter(name => name.endsWith('.db')) : [];

const IS_CAFE = "EXISTS (SELECT 1 FROM cashiers WHERE id GLOB 'staff[0-9]')";

/** What a shop's file and each of its backups share; nothing for a file that is missing, damaged or something else. */
function installationOf(Database, file, condition = 'TRUE') {
  let connection;
  try {
    connection = new Database(file, { readonly: true });
    return connection.prepare(`SELECT device_id FROM device_identity WHERE ${condition}`).pluck().get();
  } catch {
    return undefined;
  } finally {
    connection?.close();
  }
}
