import { expect, test } from 'vitest';
import { addMonths } from '../../../shared/days';
import { openTestCloud } from '../../../test/cloud';
import { bodyOf } from '../../../test/cloudShop';

const cloud = await openTestCloud();

test('the rent is booked once for every month that is due, but not for a desktop, which books its own', async () => {
  const shop = await cloud.openShop({ branches: ['Desktop', 'Online'], desktop: true });
  const date = `${addMonths(new Date().toISOString().slice(0, 7), -2)}-01`;
  const online = await shop.signIn('owner', shop.branches[1]);
  const rent = { name: 'Rent', category: 'rent', amount: 500, date, recurring: true };
  await bodyOf(online.post('/api/operating-expenses', rent));
  await shop.db.run(
    "INSERT INTO recurring_expenses (id, name, category, amount, start_date) VALUES ('theirs', 'Rent', 'rent', 300, ?)",
    date,
  );

  for (const _round of [1, 2])
    await bodyOf(cloud.switches.post(`/standin/businesses/${shop.id}/recurring-costs`, {}));
  expect(await shop.dbAt('').all('SELECT branch_id, amount FROM expenses')).toEqual(
    Array(3).fill({ branch_id: shop.branches[1], amount: 500 }),
  );
});
