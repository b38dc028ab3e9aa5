// The backend as `npm run dev -- --demo` runs it: over a café that can be clicked through.
import { dbPromise } from '../server/db';
import { openCafe } from './cafe';
import { kitchenScreens, openDiningRoom, waiters } from './dining';
import { openGuestMenu } from './guests';
import { writeHistory } from './history';
import { writeMealPlans } from './mealPlans';
import { MANAGER_PIN, staff } from './menu';
import { writePurchases } from './purchases';
import { openStockRoom } from './stockRoom';

await openCafe(await dbPromise);
// Before anything opens today's shift.
await writeHistory(await dbPromise);
await openDiningRoom(await dbPromise);
await writePurchases(await dbPromise);
await openStockRoom(await dbPromise);
await openGuestMenu(await dbPromise);
await writeMealPlans(await dbPromise);
console.log(`\n  The demo café. Manager PIN ${MANAGER_PIN}.`);
for (const { name, role, pin } of staff) console.log(`  ${pin}  ${name} (${role})`);
for (const { name, pin } of waiters) console.log(`  ${pin}  ${name} (at /waiter)`);
for (const { name, pin } of kitchenScreens) console.log(`  ${pin}  ${name} (at /kds)`);
// The desktop program starts the backend itself.
if (!process.argv.includes('--fill-only')) await import('../server/main');
