// The demo café used to lie beside the shop, and its backups among the shop's own.
import { existsSync, mkdirSync, readdirSync, renameSync } from 'node:fs';
import { join } from 'node:path';

/**
 * Moves what an earlier version has left there into the café's own folder: of a damaged shop the newest copy takes the
 * place, and that may be the café's. Never in the way of a start.
 */
export async function moveDemoApart(data = 'data') {
  const [cafe, ofCafe] = [join(data, 'demo.db'), join(data, 'demo')];
  if (!existsSync(cafe)) return;
  try {
    const { default: Database } = await import('better-sqlite3');
    const [backups, ownBackups] = [data, ofCafe].map(folder => join(folder, 'backups'));
    mkdirSync(ownBackups, { recursive: true });
    const id = installationOf(Database, cafe);
    const isShops = !id || id === installationOf(Database, join(data, 'pos.db'));
    for (const name of !isShops && existsSync(backups) ? readdirSync(backups) : []) {
      const file = join(backups, name);
      if (name.endsWith('.db') && installationOf(Database, file) === id)
        renameSync(file, join(ownBackups, name));
    }
    const name = existsSync(join(ofCafe, 'pos.db')) ? 'former.db' : 'pos.db';
    // The café itself last: while it is there, the next start goes on with the rest.
    const files = readdirSync(data).filter(file => file.startsWith('demo.db'));
    for (const file of files.sort().reverse())
      renameSync(join(data, file), join(ofCafe, file.replace('demo.db', name)));
  } catch (error) {
    console.warn(`The demo café still lies beside the shop: ${error.message}`);
  }
}

/** What a shop's file and each of its backups share; nothing for a file that is missing, damaged or something else. */
function installationOf(Database, file) {
  let connection;
  try {
    connection = new Database(file, { readonly: true });
    return connection.prepare('SELECT device_id FROM device_identity').pluck().get();
  } catch {
    return undefined;
  } finally {
    connection?.close();
  }
}
