// npm test: installs what is missing, then checks the code, runs every test and checks the SQL they issued.
import { mkdirSync, readFileSync, rmSync } from 'node:fs';
import { runCommand } from './commands.mjs';
import { installChromium, installPackages } from './setup.mjs';

installPackages();
installChromium();
rmSync('.cache', { recursive: true, force: true });
mkdirSync('.cache', { recursive: true });

const { check } = await import('./check.mjs');
const vitest = (name, options = '') =>
  runCommand(
    name,
    `npx vitest run ${options} --reporter=default --reporter=json --outputFile=.cache/${name}.json`,
    {
      live: true,
    },
  );

const passed = [
  await check(),
  await vitest('tests'),
  await runCommand('the SQL runs on PostgreSQL too', 'node scripts/run.mjs scripts/checkSql.ts'),
  await runCommand('build', 'node scripts/build.mjs'),
  await vitest('browser', '--config test/browser/vitest.config.ts'),
];

const reports = ['tests', 'browser'].map(name => JSON.parse(readFileSync(`.cache/${name}.json`, 'utf8')));
const sum = key => reports.reduce((total, report) => total + report[key], 0);
console.log(`\n${sum('numPassedTests')} passed, ${sum('numFailedTests')} failed`);
process.exit(passed.every(Boolean) ? 0 : 1);
