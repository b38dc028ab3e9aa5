import { expect, test } from 'vitest';
import { setFeatures } from '../../test/makers';
import { openTestShop } from '../../test/shop';

const NUMBERS = [
  '0775550173',
  '078 0096212', // another number, though it has a 00962 in it
  '077 555 0173',
  '077-555-0173',
  '٠٧٧٥٥٥٠١٧٣',
  '+962 77 555 0173',
  '00962775550173',
];
const OTHER = NUMBERS[1]!;

test('people are found and told apart however their numbers and names are typed', async () => {
  const shop = await openTestShop();
  await setFeatures(shop, { customers_credit: true, suppliers: true, subscriptions: true });
  const lists = {
    '/api/customers': '/api/customers?search=',
    '/api/suppliers': '/api/suppliers?search=',
    '/api/subscriptions/subscribers': '/api/subscriptions/subscribers?q=',
  };
  for (const [path, search] of Object.entries(lists)) {
    const find = async (typed: string) =>
      (await shop.get(search + encodeURIComponent(typed))).body.map(({ name }: { name: string }) => name);
    expect((await shop.post(path, { name: 'أبو أحمد فاطمة ليلى', phone: NUMBERS[5] })).status).toBeLessThan(
      300,
    );
    expect((await shop.post(path, { name: 'Other', phone: OTHER })).status).toBeLessThan(300);

    for (const typed of [
      ...NUMBERS.filter(number => number !== OTHER),
      '077 - 555',
      '555 01',
      '٥٥٥٠',
      '77 555',
    ]) {
      expect([path, typed, await find(typed)]).toEqual([path, typed, ['أبو أحمد فاطمة ليلى']]);
    }
    for (const typed of ['ابو احمد', 'احمد أبو', 'فاطمه', 'ليلي', 'ابو 0173']) {
      expect([path, typed, await find(typed)]).toEqual([path, typed, ['أبو أحمد فاطمة ليلى']]);
    }
    expect(await find(OTHER)).toEqual(['Other']);
    for (const [name, phone, ...typed] of [
      ['Bakery', '06 4441234-5', '4441234', '4441235', '+962 6 4441235', '06 4441234-5', '44123'],
      ['Office', '06-4442230 – 32', '4442230', '064442232', '4442230 – 32'],
      ['Dairy', '4611223 - 4611224', '4611223', '461 1224', '4611223 - 4611224'],
    ] as const) {
      expect((await shop.post(path, { name, phone })).status).toBeLessThan(300);
      for (const number of typed) expect([path, number, await find(number)]).toEqual([path, number, [name]]);
    }
    expect(await find('4441236')).toEqual([]);
    // Somebody has typed the two numbers as one.
    expect((await shop.post(path, { name: 'Butcher', phone: '0643332224' })).status).toBeLessThan(300);
    expect(await find('06 4333222-4')).toEqual(['Butcher']);
    expect(await find('100%')).toEqual([]);
    // Whoever asks for a thousand words is answered as for the first few.
    for (const [word, found] of [
      ['ا ', ['أبو أحمد فاطمة ليلى']],
      ['x ', []],
      ['5 ', []],
    ] as const) {
      expect([path, word, await find(word.repeat(1100))]).toEqual([path, word, found]);
    }
  }

  const subscribers = '/api/subscriptions/subscribers';
  for (const phone of NUMBERS) {
    expect([phone, (await shop.post(subscribers, { name: 'Twin', phone })).status]).toEqual([phone, 409]);
  }
  const bakery = { name: 'Twin', phone: '06 4441234-5' };
  expect((await shop.post(subscribers, bakery)).status).toBe(409);
  // Two places may have entered one number at once: each can still be edited.
  await shop.db.run("INSERT INTO subscribers (id, name, phone) VALUES (9, 'Old twin', '077 5550173')");
  const edit = (phone: string) => shop.put(`${subscribers}/9`, { name: 'Old', phone });
  expect((await edit('077 5550173')).status).toBe(200);
  expect((await edit('0780096212')).status).toBe(409);
  expect((await edit('0799')).status).toBe(200);
});
