// npm run thin: sets itself up and starts the thin till. TAVLIN_WEB_URL names the cloud to link it to.
import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { prepareShop } from './build.mjs';

await prepareShop();

process.env.NODE_ENV = 'production';
process.env.TAVLIN_THIN = '1';
process.env.DB_PATH ||= resolve('data', 'thin', 'pos.db');
process.env.TAVLIN_APP_VERSION ||= JSON.parse(readFileSync('package.json', 'utf8')).version;
await (await import('../dist/mobile/main.js')).main();
console.log(`\n  Open the till:  http://localhost:${process.env.ACTUAL_PORT}\n`);
if (!process.env.TAVLIN_WEB_URL) {
  console.log('  To link it, name your cloud in TAVLIN_WEB_URL. `npm run cloud` starts a stand-in.\n');
}
