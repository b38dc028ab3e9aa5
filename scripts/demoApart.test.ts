import { existsSync, mkdirSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { copyDatabase } from '../server/backup/copies';
import { launch } from '../test/file';
import { scratchFolder } from '../test/folder';
import { moveDemoApart } from './demoApart.mjs';

test('the demo café of an earlier version moves out of the shop’s folder, with the backups that are its own', async () => {
  const data = scratchFolder();
  const backups = join(data, 'backups');
  mkdirSync(backups);
  for (const [shop, name] of Object.entries({ 'pos.db': 'shop', 'demo.db': 'cafe' })) {
    await launch(join(data, shop), async db => {
      await db.run('UPDATE business_settings SET business_name = ?', name);
    });
    for (const day of ['20260101', '20260102'])
      copyDatabase(join(data, shop), join(backups, `pos-backup-${day}-${name}.db`));
  }
  await moveDemoApart(data);
  await moveDemoApart(data);
  const namesOf = (folder: string) => readdirSync(folder).sort();
  expect(namesOf(backups)).toEqual(['pos-backup-20260101-shop.db', 'pos-backup-20260102-shop.db']);
  expect(namesOf(join(data, 'demo', 'backups'))).toEqual([
    'pos-backup-20260101-cafe.db',
    'pos-backup-20260102-cafe.db',
  ]);
  expect(existsSync(join(data, 'demo.db'))).toBe(false);
  const nameOf = (file: string) =>
    launch(file, db => db.get('SELECT business_name AS name FROM business_settings'));
  expect(await nameOf(join(data, 'demo', 'pos.db'))).toEqual({ name: 'cafe' });
  expect(await nameOf(join(data, 'pos.db'))).toEqual({ name: 'shop' });
});
