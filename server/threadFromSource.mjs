// Node 20 ignores `--import tsx` in a worker, so a worker that runs from its source starts here.
import { basename, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';

const source = process.argv[2];
const { BUILT_THREADS } = process.env;
if (BUILT_THREADS) {
  // The tests start hundreds.
  await import(pathToFileURL(resolve(BUILT_THREADS, `${basename(source, '.ts')}.js`)).href);
} else {
  const { register } = await import('tsx/esm/api');
  register();
  await import(source);
}
