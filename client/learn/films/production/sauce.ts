import { r3 } from '../../../../shared/money/fils';
import { KILO, LEMON, LITRE } from '../cafe';

export const PREP = 'صوص ثوم — طبخة 2 كغم';
export const SAUCE = { name: 'صوص ثوم', unit: KILO };
/** Kilos of sauce from one batch. */
export const YIELD = 2;
export const BATCHES = 3;

export const LINES = [
  { name: 'ثوم', unit: KILO, perBatch: 0.5, cost: 2, onHand: 4 },
  { name: 'زيت نباتي', unit: LITRE, perBatch: 1, cost: 1.8, onHand: 10 },
  { ...LEMON, perBatch: 0.2, cost: 1.2, onHand: 4 },
];

export const BATCH_COST = LINES.reduce((sum, { perBatch, cost }) => sum + perBatch * cost, 0);

/** What the stock still allows after so many batches. */
export const allowance = (made: number): string =>
  `المخزون يسمح بـ ${Math.floor(Math.min(...LINES.map(line => line.onHand / line.perBatch))) - made} طبخات الآن`;

export const usedFor = (batches: number): string[] =>
  LINES.map(({ name, unit, perBatch }) => `${r3(perBatch * batches)} ${unit} ${name}`);
