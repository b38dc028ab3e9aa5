// npm run cloud: installs what is missing, builds the screens and starts the stand-in of the business's cloud.
import { installPackages } from './setup.mjs';

installPackages();
const { buildIfStale } = await import('./build.mjs');
await buildIfStale();

const { register } = await import('tsx/esm/api');
register();
await import('../demo/cloud.ts');
