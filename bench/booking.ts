import { randomUUID } from 'node:crypto';
import { type Floor, floorOf } from './floor';
import { type Ask, tillOf } from './http';
import { type Sale, someSales } from './sales';
import type { Menu } from './shop/menu';
import { median, timeOf } from './timing';

const TILLS = 8;
const ROUNDS = 15;
/** Enough for each round to carry its share of the checkpoints. */
const SALES_A_ROUND = 120;

/** Milliseconds a sale takes; `later`: the bare one when its commit does not wait for the disk. */
export type BookingTimes = { floor: number; later: number; oneTill: number; eightTills: number };

/** Books sales and writes bare ones by turns, so that whatever else the machine does slows both. */
export async function timeBooking(file: string, port: number, menu: Menu): Promise<BookingTimes> {
  const sales = someSales(menu, 40);
  const tills = Array.from({ length: TILLS }, () => tillOf(port));
  const booked = [];
  for (const sale of sales) booked.push({ id: await book(tills[0]!, sale), sale });
  const floor = floorOf(file, booked);
  const later = floorOf(file, booked, 'NORMAL');

  const rounds = { floor: [], later: [], oneTill: [], eightTills: [] } as Record<string, number[]>;
  for (let round = 0; round <= ROUNDS; round++) {
    const times = {
      floor: await timeOf(() => writeBare(floor)),
      oneTill: await timeOf(() => sell(tills[0]!, sales, SALES_A_ROUND)),
      later: await timeOf(() => writeBare(later)),
      eightTills: await timeOf(() =>
        Promise.all(tills.map(till => sell(till, sales, SALES_A_ROUND / TILLS))),
      ),
    };
    // The first round warms up.
    if (round > 0) for (const [name, time] of Object.entries(times)) rounds[name]!.push(time / SALES_A_ROUND);
  }
  floor.close();
  later.close();
  return Object.fromEntries(
    Object.entries(rounds).map(([name, times]) => [name, median(times)]),
  ) as BookingTimes;
}

const newId = () => `t${randomUUID().replaceAll('-', '')}`;

async function book(till: Ask, sale: Sale): Promise<string> {
  const id = newId();
  await till('POST', '/api/orders', sale.request(id));
  return id;
}

async function sell(till: Ask, sales: Sale[], count: number): Promise<void> {
  for (let at = 0; at < count; at++) await book(till, sales[at % sales.length]!);
}

function writeBare(floor: Floor): void {
  for (let at = 0; at < SALES_A_ROUND; at++) floor.write(newId());
}
