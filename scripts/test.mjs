// npm test: installs what is missing, then checks the code, runs every test and checks the SQL they issued.
// npm test -- stock: the same for the tests that have that word in their path.
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { runCommand } from './commands.mjs';
import { installHeadlessChromium, installPackages, installPostgres } from './setup.mjs';

const REPORT = '.cache/tests.json';
const area = process.argv.slice(2).join(' ');

installPackages();
installHeadlessChromium();
installPostgres();
for (const former of [REPORT, '.cache/sql']) rmSync(former, { recursive: true, force: true });

const { check } = await import('./check.mjs');
const runTests = () =>
  runCommand(
    'tests',
    `npx vitest run ${area} --passWithNoTests --reporter=default --reporter=json --outputFile=${REPORT}`,
    { live: true },
  );

const passed = [
  ...(await Promise.all([check(), runTests()])),
  // The tests of some areas issue no SQL.
  (area && !existsSync('.cache/sql')) ||
    (await runCommand('the SQL fits PostgreSQL and its types', 'node scripts/run.mjs scripts/checkSql.ts')),
];

// There is none when the screens could not be built.
const report = existsSync(REPORT) ? JSON.parse(readFileSync(REPORT, 'utf8')) : {};
const { numPassedTests = 0, numFailedTests = 0, testResults = [] } = report;
// Again at the end: of a long output, only that may be kept.
for (const { assertionResults } of testResults) {
  for (const { status, fullName, failureMessages } of assertionResults) {
    if (status === 'failed') console.log(`\nFAIL ${fullName}\n${failureMessages.join('\n').slice(0, 2000)}`);
  }
}
console.log(`\n${numPassedTests} passed, ${numFailedTests} failed`);
process.exit(passed.every(Boolean) && numPassedTests > 0 ? 0 : 1);
