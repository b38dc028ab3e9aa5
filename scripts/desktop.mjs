// npm run desktop: the desktop program in this machine's Chromium, with printers that print to pictures.
// `-- --demo` opens a small café, `-- --thin` the thin till, `-- --online <address>` the online till.
import { spawn, spawnSync } from 'node:child_process';
import { join, resolve } from 'node:path';
import { parseArgs } from 'node:util';
import { findChromium, installChromium, installPackages } from './setup.mjs';

const options = { demo: { type: 'boolean' }, thin: { type: 'boolean' }, online: { type: 'string' } };
const { demo, thin, online } = parseArgs({ options }).values;
const name = online ? 'online' : thin ? 'thin' : demo ? 'demo' : 'full';
const userData = resolve(process.env.TAVLIN_USER_DATA || join('data', `desktop-${name}`));

installPackages({ peers: false });
installChromium();
await (await import('./build.mjs')).buildIfStale();
await (await import('./buildShell.mjs')).buildShell();

const { tsImport } = await import('tsx/esm/api');
const { startDeskPrinters } = await tsImport('../standins/printer/desk.ts', import.meta.url);
await startDeskPrinters(userData);

if (demo) {
  const env = { ...process.env, DB_PATH: join(userData, 'pos.db') };
  spawnSync(process.execPath, ['scripts/run.mjs', 'demo/serve.ts', '--fill-only'], { stdio: 'inherit', env });
}
if (process.platform === 'linux' && !process.env.DISPLAY && !process.env.WAYLAND_DISPLAY) {
  console.log('This machine has no screen, so the windows are not shown.');
}
console.log(`Its files are in ${userData}`);

const shell = spawn(process.execPath, ['dist/shell/main.js'], {
  stdio: ['ignore', 'pipe', 'inherit'],
  env: {
    ...process.env,
    CHROMIUM: findChromium(),
    TAVLIN_USER_DATA: userData,
    ...(thin && { TAVLIN_THIN: '1' }),
    ...(online && { TAVLIN_ONLINE: '1', TAVLIN_CLOUD_URL: online }),
  },
});
shell.stdout.pipe(process.stdout);
process.on('SIGTERM', () => shell.kill());
// A relaunched shell inherits the pipe, so it closes only when the last one has ended.
shell.on('close', code => process.exit(code ?? 1));
