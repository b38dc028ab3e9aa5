// npm run check: everything that can be said about the code without running it.
import { runCommand } from './commands.mjs';
import { installPackages } from './setup.mjs';

const CHECKS = {
  types: 'npx tsc',
  'format and lint': 'npx biome check --error-on-warnings',
  'imports point one way': 'node scripts/checkImports.mjs',
  'every text is in Arabic': 'node scripts/run.mjs scripts/checkTexts.ts',
  'row types fit the schema': 'node scripts/run.mjs scripts/writeRows.ts --check',
};

export async function check() {
  const results = await Promise.all(
    Object.entries(CHECKS).map(([name, command]) => runCommand(name, command)),
  );
  return results.every(Boolean);
}

if (import.meta.filename === process.argv[1]) {
  installPackages();
  process.exit((await check()) ? 0 : 1);
}
