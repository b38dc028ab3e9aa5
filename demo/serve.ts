// The backend as `npm run dev -- --demo` runs it: over a café that can be clicked through.
import { dbPromise } from '../server/db';
import { openCafe } from './cafe';
import { MANAGER_PIN, staff } from './menu';

await openCafe(await dbPromise);
console.log(`\n  The demo café. Manager PIN ${MANAGER_PIN}.`);
for (const { name, role, pin } of staff) console.log(`  ${pin}  ${name} (${role})`);
await import('../server/main');
