// npm test: installs what is missing, then checks the code, runs every test and checks the SQL they issued.
// npm test -- stock: the same for the tests that have that word in their path.
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import { runCommand } from './commands.mjs';
import { installHeadlessChromium, installPackages, installPostgres } from './setup.mjs';

const REPORTS = '.cache/reports';
const area = process.argv.slice(2).join(' ');

installPackages();
installHeadlessChromium();
installPostgres();
for (const folder of [REPORTS, '.cache/sql']) rmSync(folder, { recursive: true, force: true });
mkdirSync(REPORTS, { recursive: true });

const { check } = await import('./check.mjs');
const vitest = (name, options = '') =>
  runCommand(
    name,
    `npx vitest run ${area} ${options} --passWithNoTests --reporter=default --reporter=json --outputFile=${REPORTS}/${name}.json`,
    { live: true },
  );

const sideBySide = stages => Promise.all(stages).then(results => results.every(Boolean));
const passed = [
  await sideBySide([check(), runCommand('build', 'node scripts/build.mjs'), vitest('tests')]),
  await vitest('browser', '--config test/browser/vitest.config.ts'),
  // The tests of some areas issue no SQL.
  (area && !existsSync('.cache/sql')) ||
    (await runCommand('the SQL runs on PostgreSQL too', 'node scripts/run.mjs scripts/checkSql.ts')),
];

const reports = ['tests', 'browser'].map(name => JSON.parse(readFileSync(`${REPORTS}/${name}.json`, 'utf8')));
const sum = key => reports.reduce((total, report) => total + report[key], 0);
console.log(`\n${sum('numPassedTests')} passed, ${sum('numFailedTests')} failed`);
process.exit(passed.every(Boolean) && sum('numPassedTests') > 0 ? 0 : 1);
