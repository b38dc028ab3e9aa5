// The backend as `npm run dev -- --demo` runs it: over a café that can be clicked through.
import { dbPromise } from '../server/db';
import { kitchenScreens, waiters } from './dining';
import { fillCafe } from './fill';
import { MANAGER_PIN, staff } from './menu';

await fillCafe(await dbPromise);
console.log(`\n  The demo café. Manager PIN ${MANAGER_PIN}.`);
for (const { name, role, pin } of staff) console.log(`  ${pin}  ${name} (${role})`);
for (const { name, pin } of waiters) console.log(`  ${pin}  ${name} (at /waiter)`);
for (const { name, pin } of kitchenScreens) console.log(`  ${pin}  ${name} (at /kds)`);
// The desktop program starts the backend itself.
if (!process.argv.includes('--fill-only')) await import('../server/main');
