import { mkdirSync, writeFileSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { join, relative } from 'node:path';
import express from 'express';
import { expect, onTestFinished, test, vi } from 'vitest';
import { counterClient } from '../../test/client';
import { scratchFolder } from '../../test/folder';
import { frontEnd } from './frontEnd';
import { frontEndFolder } from './frontEndFolder';

test.each([
  { given: 'from the working folder', pathOf: (folder: string) => relative('.', folder) },
  { given: 'whole', pathOf: (folder: string) => folder },
])('with its path $given, every address of the screens answers their page', async ({ pathOf }) => {
  const folder = scratchFolder();
  mkdirSync(join(folder, 'assets'));
  writeFileSync(join(folder, 'index.html'), 'the page');
  writeFileSync(join(folder, 'assets', 'till.js'), 'the till');
  vi.stubEnv('FRONT_END', pathOf(folder));
  const server = express().use(frontEnd(frontEndFolder())).listen(0);
  onTestFinished(() => {
    vi.unstubAllEnvs();
    server.close();
  });
  await new Promise(resolve => server.once('listening', resolve));
  const browser = counterClient((server.address() as AddressInfo).port);

  for (const path of ['/', '/admin/staff', '/api/unknown']) {
    expect(await browser.get(path)).toMatchObject({
      status: 200,
      body: 'the page',
      headers: { 'cache-control': 'no-cache' },
    });
  }
  expect(await browser.get('/assets/till.js')).toMatchObject({
    body: 'the till',
    headers: { 'cache-control': expect.stringContaining('immutable') },
  });
  expect((await browser.get('/assets/till-of-yesterday.js')).status).toBe(404);
  expect((await browser.post('/admin/staff', {})).status).toBe(404);
});
