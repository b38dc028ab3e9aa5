// npm run bench: measures the server, the reports and the till. `-- --orders 1000000` does it on an old shop,
// `-- --shop <file>` on one that was generated before.
import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { installChromium, installPackages } from './setup.mjs';

installPackages();
installChromium();
for (const file of [
  'bench/main.ts',
  'bench/reports.ts',
  'bench/till.ts',
  'bench/cloud.ts',
  'bench/thin.ts',
].filter(existsSync)) {
  const { status } = spawnSync(process.execPath, ['scripts/run.mjs', file, ...process.argv.slice(2)], {
    stdio: 'inherit',
  });
  if (status !== 0) process.exit(status ?? 1);
}
