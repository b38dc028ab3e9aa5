// node scripts/run.mjs <file.ts> [arguments]: runs a TypeScript file in this process.
import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { register } from 'tsx/esm/api';

register();
process.argv.splice(1, 1);
await import(pathToFileURL(resolve(process.argv[1])).href);
