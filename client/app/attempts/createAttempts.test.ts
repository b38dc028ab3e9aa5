import { expect, test } from 'vitest';
import { NO_ANSWER, type Reply } from '../api';
import { RECORDED_BEFORE, REPEAT_CHANGED } from './attempts';
import { createAttempts } from './createAttempts';

const refusal = (status: number, code = ''): Reply<never> => ({
  ok: false,
  status,
  data: {},
  error: `${status}`,
  code,
});

/** What becomes of a request on its way, and of its answer. */
const WAYS = {
  through: 'It arrives, and so does the answer.',
  lost: 'It is booked, and the answer gets lost.',
  cut: 'It never arrives.',
  failed: 'It is booked, and the server fails before it answers.',
  broken: 'The server fails before it looks at it.',
  busy: 'The gates turn it away.',
  refused: 'What it asks for is not possible just now.',
};
type Way = keyof typeof WAYS;

/** Between two presses the cashier may leave the form and type the same again. */
const BETWEEN = ['stays', 'closes', 'reloads'] as const;

function openShop() {
  let stored: string | null = null;
  let clock = 0;
  let ids = 0;
  let timesRead = 0;
  let location = 'North';
  let lastId = '';
  const booked = new Map<string, string>();

  const openPage = () =>
    createAttempts({
      storage: {
        read: () => stored,
        write(text) {
          stored = text;
        },
      },
      now: () => clock,
      newId: () => `k_${String(++ids).padStart(4, '0')}`,
      marksRepeats: () => true,
      location: () => location,
      readAllAgain: () => timesRead++,
    });
  let page = openPage();
  let form = page.openForm();

  async function answer(json: string, way: Way): Promise<Reply> {
    const { id, created_by, ...payment } = JSON.parse(json);
    if (way === 'cut') return refusal(0, NO_ANSWER);
    if (way === 'broken') return refusal(503);
    if (way === 'busy') return refusal(429);
    const duplicate = booked.has(id);
    if (way === 'refused' && !duplicate) return refusal(409);
    if (duplicate && booked.get(id) !== JSON.stringify(payment)) return refusal(409, REPEAT_CHANGED);
    if (!duplicate) booked.set(id, JSON.stringify(payment));
    if (way === 'lost') return refusal(0, NO_ANSWER);
    if (way === 'failed') return refusal(500);
    return { ok: true, status: 200, data: duplicate ? { duplicate } : {} };
  }

  return {
    booked: () => [...booked.values()],
    wait(minutes: number) {
      clock += minutes * 60_000;
    },
    /** The page ends, and hands its press without an answer over to the next page. */
    handOver() {
      page = openPage();
      form = page.openForm(lastId);
    },
    goTo(branch: string) {
      location = branch;
    },
    leave(how: (typeof BETWEEN)[number]) {
      if (how === 'stays') return;
      if (how === 'reloads') page = openPage();
      else form.close();
      form = page.openForm();
    },
    async pay(way: Way, { to = 'Rana', amount = 5, by = 'Lina' } = {}) {
      const reply = await form.send('', id => {
        lastId = id;
        return page.carry(
          { method: 'POST', path: `/customers/${to}`, json: JSON.stringify({ id, amount, created_by: by }) },
          write => answer(write.json!, way),
        );
      });
      return reply.ok ? 'recorded' : reply.code === RECORDED_BEFORE ? 'before' : 'failed';
    },
    inDoubt: () => form.isInDoubt(''),
    startAfresh: () => form.startAfresh(''),
    timesRead: () => timesRead,
  };
}

const ways = Object.keys(WAYS) as Way[];
const presses = ways.flatMap(way => BETWEEN.map(then => ({ way, then })));

test.each(presses)(
  'a payment is booked once, however often it is tried again (first try: $way, then the cashier $then)',
  async first => {
    for (const second of presses) {
      const shop = openShop();
      let told = await shop.pay(first.way);
      for (const [then, way] of [[first.then, second.way] as const, [second.then, 'through'] as const]) {
        if (told !== 'failed') break;
        shop.leave(then);
        told = await shop.pay(way);
      }
      // 'recorded' and 'before' both mean that the money is in the books.
      expect(told, second.way).not.toBe('failed');
      expect(shop.booked(), second.way).toHaveLength(1);
      expect(shop.inDoubt()).toBe(false);

      expect(await shop.pay('through')).toBe('recorded'); // another payment
      expect(shop.booked()).toHaveLength(2);
    }
  },
);

test.each(BETWEEN.slice(1))(
  'after a lost answer, only the same customer, amount and location count as a repeat (the cashier %s)',
  async how => {
    const shop = openShop();
    await shop.pay('lost');
    shop.leave(how);
    expect(await shop.pay('through', { to: 'Sami' })).toBe('recorded');
    expect(await shop.pay('through', { amount: 6 })).toBe('recorded');
    shop.goTo('South');
    expect(await shop.pay('through')).toBe('recorded');
    shop.goTo('North');
    expect(await shop.pay('through')).toBe('before');
    expect(shop.booked()).toHaveLength(4);
  },
);

test('another cashier who types a payment in doubt again is told that it is already recorded', async () => {
  const shop = openShop();
  await shop.pay('lost');
  shop.leave('reloads');
  expect(await shop.pay('through', { by: 'Omar' })).toBe('before');
  expect(shop.booked()).toHaveLength(1);
});

test('the same payment typed again more than ten minutes later is booked as a new one', async () => {
  const shop = openShop();
  await shop.pay('lost');
  shop.leave('closes');
  shop.wait(11);
  expect(await shop.pay('through')).toBe('recorded');
  expect(shop.booked()).toHaveLength(2);
});

test.each([0, 11])(
  'a page that takes over a payment in doubt from the last page books it once, also %i minutes later',
  async minutes => {
    const shop = openShop();
    await shop.pay('lost');
    shop.wait(minutes);
    shop.handOver();
    expect(shop.inDoubt()).toBe(true);
    expect(await shop.pay('busy')).toBe('failed');
    expect(shop.inDoubt()).toBe(true);
    expect(await shop.pay('through')).toBe('recorded');
    expect(shop.booked()).toHaveLength(1);
    expect(await shop.pay('through')).toBe('recorded');
    expect(shop.booked()).toHaveLength(2);
  },
);

test.each([
  { after: ['lost', 'busy'], inDoubt: true },
  { after: ['broken', 'busy'], inDoubt: true },
  { after: ['busy'], inDoubt: false },
  { after: ['refused'], inDoubt: false },
  { after: ['cut', 'refused'], inDoubt: false },
  { after: ['cut', 'through'], inDoubt: false },
] satisfies { after: Way[]; inDoubt: boolean }[])(
  'after requests that ended as $after, it is in doubt whether the payment was booked: $inDoubt',
  async row => {
    const shop = openShop();
    for (const way of row.after) await shop.pay(way);
    expect(shop.inDoubt()).toBe(row.inDoubt);
  },
);

test('the page loads its data again when a payment in doubt is given up, or turns out to be recorded before', async () => {
  const shop = openShop();
  await shop.pay('lost');
  expect(shop.timesRead()).toBe(0);
  shop.leave('closes');
  expect(shop.timesRead()).toBe(1);
  expect(await shop.pay('through')).toBe('before');
  expect(shop.timesRead()).toBe(2);
  await shop.pay('lost');
  shop.startAfresh();
  expect(shop.timesRead()).toBe(3);
  await shop.pay('through', { amount: 6 });
  shop.leave('closes');
  expect(shop.timesRead()).toBe(3);
});

test('when the server says that another amount was booked, the doubt ends and the page loads its data again', async () => {
  const shop = openShop();
  await shop.pay('lost');
  expect(await shop.pay('through', { amount: 6 })).toBe('failed');
  expect(shop.inDoubt()).toBe(false);
  expect(shop.timesRead()).toBe(1);
  expect(await shop.pay('through', { amount: 6 })).toBe('recorded');
  expect(shop.booked()).toHaveLength(2);
});
