import { writeFileSync } from 'node:fs';
import { isBuiltin } from 'node:module';
import { join } from 'node:path';

/** Writes down, beside a bundle, the npm packages that it leaves outside: an installer has to bring them. */
export function listOutsidePackages(folder, { outputs }) {
  const names = Object.values(outputs)
    .flatMap(({ imports }) => imports)
    .filter(({ path, external }) => external && !isBuiltin(path))
    .map(({ path }) => /^(@[^/]+\/)?[^/]+/.exec(path)[0]);
  writeFileSync(join(folder, 'packages.json'), JSON.stringify([...new Set(names)].sort()));
}
