// npm run bench: measures the server, the reports, the till and the back office. `-- --orders 1000000` does it on an
// old shop, `-- --shop <file>` on one that was generated before.
import { spawnSync } from 'node:child_process';
import { installChromium, installPackages } from './setup.mjs';

installPackages();
installChromium();
for (const file of [
  'bench/main.ts',
  'bench/reports.ts',
  'bench/till.ts',
  'bench/office.ts',
  'bench/cloud.ts',
  'bench/thin.ts',
]) {
  const { status } = spawnSync(process.execPath, ['scripts/run.mjs', file, ...process.argv.slice(2)], {
    stdio: 'inherit',
  });
  if (status !== 0) process.exit(status ?? 1);
}
