import { execFileSync } from 'node:child_process';

/** Before the first of these tests: the screens are built, unless they are as their sources. */
export function setup(): void {
  const env = { ...process.env, NODE_ENV: 'production' };
  execFileSync(process.execPath, ['scripts/build.mjs'], { stdio: 'inherit', env });
}
