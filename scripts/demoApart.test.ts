import { copyFileSync, existsSync, mkdirSync, readdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { copyDatabase } from '../server/backup/copies';
import { launch } from '../test/file';
import { scratchFolder } from '../test/folder';
import { moveDemoApart } from './demoApart.mjs';

afterEach(() => vi.unstubAllEnvs());

/** A shop with the demo café beside it, and two copies of each, as earlier versions kept them. */
async function withCafeBeside(): Promise<string> {
  const data = scratchFolder();
  mkdirSync(join(data, 'backups'));
  for (const [file, staff] of Object.entries({ 'pos.db': 'b3f1', 'demo.db': 'staff0' })) {
    await launch(join(data, file), db =>
      db.run("INSERT INTO cashiers (id, name, pin_hash) VALUES (?, 'Lina', '')", staff),
    );
    for (const day of [1, 2]) copyDatabase(join(data, file), join(data, 'backups', `${day}-${file}`));
  }
  return data;
}

const namesIn = (...path: string[]) => readdirSync(join(...path)).sort();
const SHOPS = ['1-pos.db', '2-pos.db'];
const CAFES = ['1-demo.db', '2-demo.db'];
const staffIn = (file: string) => launch(file, db => db.all('SELECT id FROM cashiers'));

test('the demo café of an earlier version moves out of the shop’s folder, with the backups that are its own', async () => {
  const data = await withCafeBeside();
  await moveDemoApart(data);
  await moveDemoApart(data);
  expect(namesIn(data, 'backups')).toEqual(SHOPS);
  expect(namesIn(data, 'demo', 'backups')).toEqual(CAFES);
  expect(existsSync(join(data, 'demo.db'))).toBe(false);
  expect(await staffIn(join(data, 'demo', 'pos.db'))).toEqual([{ id: 'staff0' }]);
  expect(await staffIn(join(data, 'pos.db'))).toEqual([{ id: 'b3f1' }]);
});

test('beside a damaged shop, and after the shop’s copy took the café’s place, the shop keeps its backups', async () => {
  const data = await withCafeBeside();
  writeFileSync(join(data, 'pos.db'), 'damaged');
  copyFileSync(join(data, 'backups', '2-pos.db'), join(data, 'demo.db'));
  await moveDemoApart(data);
  expect(namesIn(data, 'backups')).toEqual(SHOPS);
  expect(namesIn(data, 'demo', 'backups')).toEqual(CAFES);
});

test('a shop that began as a copy of the café keeps its backups, under whatever name', async () => {
  const data = await withCafeBeside();
  copyDatabase(join(data, 'demo.db'), join(data, 'shop.db'));
  await moveDemoApart(data);
  expect(namesIn(data, 'backups')).toEqual([...CAFES, ...SHOPS].sort());
  expect(existsSync(join(data, 'demo.db'))).toBe(false);
});

test('a café that is running, or to be opened where it lies, stays there', async () => {
  const data = await withCafeBeside();
  const cafe = join(data, 'demo.db');
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  await launch(cafe, () => moveDemoApart(data));
  expect(warn).toHaveBeenCalledWith(expect.stringContaining('still lies beside the shop'));
  vi.stubEnv('DB_PATH', cafe);
  await moveDemoApart(data);
  expect(await staffIn(cafe)).toEqual([{ id: 'staff0' }]);
  expect(existsSync(join(data, 'demo', 'pos.db'))).toBe(false);
});
