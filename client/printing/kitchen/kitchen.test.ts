import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { OrderLine } from '../../../shared/orders/lines';
import { notices } from '../../app/notices';
import { categoryPrinters } from './departments';
import { createJobPrinter } from './jobPrinter';
import type { KitchenPrinters, ReceiptPrinter } from './kitchenPrinters';
import { printCancelNotice } from './printCancelNotice';
import { type KitchenOrder, routeKitchenTickets } from './routeKitchenTickets';

test.each([
  [{ printer_name: ' Grill ', extra_printers: '["Pass", "Grill", " ", 5, "Pass "]' }, ['Grill', 'Pass']],
  [{ printer_name: null, extra_printers: '["Pass"]' }, ['Pass']],
  [{ printer_name: '', extra_printers: 'Pass' }, []],
  [{}, []],
])('%j prints on %j', (department, printers) => {
  expect(categoryPrinters({ name: 'Food', ...department })).toEqual(printers);
});

const CATEGORIES = [
  { name: 'Grill', printer_name: 'Kitchen', extra_printers: '["Pass"]' },
  { name: 'Drinks ', printer_name: 'Bar', extra_printers: null },
  { name: 'Sweets', printer_name: null, extra_printers: null },
];
const SETTINGS = { expo_printer_name: 'Pass ', kitchen_beep: null };

/** A shop that answers with these; what is missing fails. */
function openShop(answers: Record<string, unknown>) {
  vi.stubGlobal('fetch', async (path: string) => {
    const answer = answers[path.replace('/api/', '')];
    return new Response(JSON.stringify(answer ?? { error: 'down' }), { status: answer ? 200 : 500 });
  });
}

type Ticket = { printer: string; text: string; beep: boolean };

function openKitchen(receipts: Partial<ReceiptPrinter> = {}, broken: string[] = []) {
  const tickets: Ticket[] = [];
  const printers: KitchenPrinters = {
    async printTicket(printer, html, { beep }) {
      if (broken.includes(printer)) throw new Error('paper out');
      tickets.push({ printer, text: textOf(html), beep });
    },
    receiptPrinter: async () => ({ name: '', isSystemDefault: false, ...receipts }),
  };
  return { printers, tickets };
}

const textOf = (html: string) =>
  html
    .replace(/<style>[\s\S]*<\/style>|<[^>]*>/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();

const dish = (name: string, category: string, more: Partial<OrderLine> = {}): OrderLine => ({
  name,
  category,
  price: 1,
  quantity: 1,
  ...more,
});
const KEBAB = dish('Kebab', 'Grill', { quantity: 2 });
const COLA = dish('Cola', 'drinks');

const order = (more: Partial<KitchenOrder> = {}): KitchenOrder => ({
  orderId: 'order-1',
  orderSeq: 42,
  items: [KEBAB, COLA],
  receiptWillPrint: false,
  cashierName: 'Layla',
  ...more,
});

beforeEach(() => {
  vi.spyOn(console, 'info').mockReturnValue();
});
afterEach(() => {
  vi.unstubAllGlobals();
  notices.set([]);
});

// The first of all: later tests have read the printers already.
test('an order whose printers nobody knows is not lost in silence', async () => {
  openShop({});
  expect(await routeKitchenTickets(openKitchen().printers, order())).toHaveLength(1);
});

test('a department also gets the lines that name it as Arabic pages do, unless another one is called so', async () => {
  const cold = { name: 'Cold Drinks', printer_name: 'Bar' };
  const items = [dish('Cola', 'مشروبات باردة')];
  for (const [categories, printed] of [
    [[cold], ['Bar']],
    [[cold, { name: 'مشروبات باردة', printer_name: null }], []],
  ] as const) {
    openShop({ categories, 'business-settings': SETTINGS });
    const { printers, tickets } = openKitchen();
    await routeKitchenTickets(printers, order({ items }));
    expect(tickets.map(({ printer }) => printer)).toEqual(printed);
  }
});

test('each printer gets the lines of its departments, and the pass is marked', async () => {
  openShop({ categories: CATEGORIES, 'business-settings': SETTINGS });
  const { printers, tickets } = openKitchen();
  const items = [KEBAB, COLA, dish('Kunafa', 'Sweets'), dish('Juice', 'Drinks')];
  expect(await routeKitchenTickets(printers, order({ items }))).toEqual([]);
  expect(tickets).toEqual([
    {
      printer: 'Kitchen',
      beep: true,
      text: expect.stringMatching(/^#0042 1\/3 Layla .* صنفان 2× Kebab — Grill —$/),
    },
    {
      printer: 'Pass',
      beep: true,
      text: expect.stringMatching(/^◆ Expo ◆ #0042 2\/3 .* 2× Kebab — Grill —$/),
    },
    {
      printer: 'Bar',
      beep: true,
      text: expect.stringMatching(/^#0042 3\/3 .* صنفان 1× Cola 1× Juice — drinks · Drinks —$/),
    },
  ]);
});

const part = (product_name: string, product_category: string) => ({
  option_name: product_name,
  product_id: product_name,
  product_name,
  product_category,
});

test('a combo is cooked where its parts are, and each part names the combo', async () => {
  openShop({ categories: CATEGORIES, 'business-settings': { kitchen_beep: 0 } });
  const meal = dish('Meal', 'Offers', {
    modifiers: [
      part('Burger', 'Grill'),
      part('Cola', 'Drinks'),
      { group_name: 'Extra', option_name: 'Cheese' },
    ],
    note: 'no salt',
    manualPrice: true,
    basePrice: 3,
  });
  const { printers, tickets } = openKitchen();
  await routeKitchenTickets(printers, order({ items: [meal] }));
  expect(tickets).toMatchObject([
    {
      printer: 'Kitchen',
      beep: false,
      text: expect.stringContaining('1× Burger ‣ Meal ‣ Extra: Cheese ✎ no salt —'),
    },
    { printer: 'Pass' },
    { printer: 'Bar', text: expect.stringContaining('1× Cola ‣ Meal ‣ Extra: Cheese ✎ no salt —') },
  ]);
});

test('a dish that is sold with a drink still reaches whoever cooks it, once', async () => {
  openShop({ categories: CATEGORIES });
  const burger = dish('Burger', 'Grill', {
    variant: { size: 'Large' },
    modifiers: [part('Cola', 'Drinks'), part('Wings', 'Grill')],
  });
  const { printers, tickets } = openKitchen();
  await routeKitchenTickets(printers, order({ items: [burger] }));
  expect(tickets).toMatchObject([
    { printer: 'Kitchen', text: expect.stringContaining('صنف واحد 1× Burger Large ‣ Cola، Wings —') },
    { printer: 'Pass', text: expect.stringContaining('صنف واحد 1× Burger Large ‣ Cola، Wings —') },
    { printer: 'Bar', text: expect.stringContaining('صنف واحد 1× Cola ‣ Burger —') },
  ]);
});

test.each<{ receipts: Partial<ReceiptPrinter>; more: Partial<KitchenOrder>; on: string[]; warnings: number }>(
  [
    { receipts: { name: 'Bar' }, more: { receiptWillPrint: true }, on: ['Kitchen', 'Pass'], warnings: 0 },
    {
      receipts: { name: 'Bar' },
      more: { receiptWillPrint: false },
      on: ['Kitchen', 'Pass', 'Bar'],
      warnings: 0,
    },
    {
      receipts: { name: 'Bar', isSystemDefault: true },
      more: { receiptWillPrint: true },
      on: ['Kitchen', 'Pass'],
      warnings: 1,
    },
    { receipts: {}, more: { kitchenEnabled: false, channelName: 'Online' }, on: [], warnings: 1 },
    { receipts: {}, more: { kitchenEnabled: false, channelName: 'Online' }, on: [], warnings: 0 }, // told already
  ],
)('with receipts on $receipts and $more the tickets are on $on', async ({ receipts, more, on, warnings }) => {
  openShop({ categories: CATEGORIES, 'business-settings': SETTINGS });
  const { printers, tickets } = openKitchen(receipts);
  expect(await routeKitchenTickets(printers, order(more))).toEqual([]);
  expect(tickets.map(({ printer }) => printer)).toEqual(on);
  expect(notices.get()).toHaveLength(warnings);
});

test('a printer that fails is named, and the others print', async () => {
  openShop({ categories: CATEGORIES });
  const { printers, tickets } = openKitchen({}, ['Kitchen']);
  expect(await routeKitchenTickets(printers, order())).toEqual([
    { category: 'Grill', printer: 'Kitchen', reason: 'paper out' },
  ]);
  expect(tickets.map(({ printer }) => printer)).toEqual(['Pass', 'Bar']);
});

test('printing again goes to the printer that failed alone', async () => {
  openShop({ categories: CATEGORIES });
  const { printers, tickets } = openKitchen();
  await routeKitchenTickets(printers, order({ onlyOn: 'Pass' }));
  await printCancelNotice(printers, { items: [KEBAB], onlyOn: 'Kitchen' });
  expect(tickets).toMatchObject([
    { printer: 'Pass', text: expect.stringContaining('#0042 2/3') },
    { printer: 'Kitchen', text: expect.stringContaining('CANCELLED') },
  ]);
});

test('when the printers cannot be read an order goes where the last one went', async () => {
  openShop({ categories: CATEGORIES });
  await routeKitchenTickets(openKitchen().printers, order());
  openShop({});
  const { printers, tickets } = openKitchen();
  expect(await routeKitchenTickets(printers, order())).toEqual([]);
  expect(tickets).toHaveLength(3);
});

test('a cancel reaches every printer, or somebody hears that it did not', async () => {
  openShop({ categories: CATEGORIES, 'business-settings': SETTINGS });
  const { printers, tickets } = openKitchen({ name: 'Kitchen' });
  const cancelled = { orderId: 'order-1', orderSeq: 42, items: [KEBAB], tableLabel: 'Table 5' };
  expect(await printCancelNotice(printers, cancelled)).toEqual([]);
  expect(tickets).toMatchObject([
    { printer: 'Kitchen', text: expect.stringMatching(/^✖ CANCELLED Table 5 #0042 1\/2 /) },
    { printer: 'Pass', text: expect.stringMatching(/^◆ Expo ◆ ✖ CANCELLED Table 5 #0042 2\/2 /) },
  ]);
  expect(await printCancelNotice(printers, { ...cancelled, items: [dish('Kunafa', 'Sweets')] })).toEqual([]);
  openShop({});
  expect(await printCancelNotice(printers, cancelled)).toHaveLength(1);
  expect(tickets).toHaveLength(2);
});

test('a queued job prints on each printer once, also when a printer fails or its acknowledgement gets lost', async () => {
  const job = {
    id: 'j1',
    order_id: 'o1',
    order_seq: 7,
    table_name: '5',
    created_by: 'Samer',
    items: [KEBAB, COLA],
  };
  const acks: unknown[] = [];
  const broken = ['Bar'];
  const { printers, tickets } = openKitchen({}, broken);
  const printDueJobs = createJobPrinter(printers);

  async function serve(status: string, ackStatus = 200) {
    vi.stubGlobal('fetch', async (path: string, { body }: { body?: string } = {}) => {
      if (path.endsWith('/pending')) return Response.json([{ ...job, status }]);
      if (!path.endsWith('/ack')) return Response.json(path.endsWith('categories') ? CATEGORIES : SETTINGS);
      acks.push(JSON.parse(body!));
      return Response.json({}, { status: ackStatus });
    });
    await printDueJobs();
  }

  await serve('pending');
  await serve('failed');
  expect(notices.get().filter(({ type }) => type === 'error')).toHaveLength(1);
  broken.pop();
  await serve('failed', 500);
  await serve('claimed');

  expect(tickets.map(({ printer }) => printer)).toEqual(['Kitchen', 'Pass', 'Bar']);
  expect(tickets[2]!.text).toMatch(/Table 5 Waiter: Samer #0007 3\/3/);
  const failed = { ok: false, reason: 'drinks: paper out' };
  expect(acks).toEqual([failed, failed, { ok: true }, { ok: true }]);
});

test('a job that is announced while another prints follows it at once; one to take away is at no table', async () => {
  const { printers, tickets } = openKitchen();
  const printDueJobs = createJobPrinter(printers);
  const items = [{ name: 'Tea', quantity: 1, category: 'drinks' }];
  const queue = ['Lina', 'Omar'].map(id => ({ id, items, table_name: id, order_type: 'takeaway' }));
  vi.stubGlobal('fetch', async (path: string) => {
    if (path.endsWith('/pending')) return Response.json(queue.splice(0, 1));
    return Response.json(path.endsWith('categories') ? CATEGORIES : SETTINGS);
  });

  await Promise.all([printDueJobs(), printDueJobs()]);

  const atTheBar = tickets.filter(({ printer }) => printer === 'Bar').map(({ text }) => text);
  expect(atTheBar).toEqual([expect.stringMatching(/Takeaway Lina/), expect.stringMatching(/Takeaway Omar/)]);
});
