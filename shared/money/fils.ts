/** Below this a figure counts as nothing: it is what is left of floating-point sums. */
export const EPS = 1e-9;

export const FILS = 0.001;

/** An amount up to this rounds to nothing. */
export const HALF_FILS = 0.0005;

/** A finite number, also from its text; everything else counts as 0, so one bad field never voids a bill. */
export function numberOf(value: unknown): number {
  const number = typeof value === 'object' ? 0 : Number(value);
  return Number.isFinite(number) ? number : 0;
}

export const atLeastZero = (value: unknown): number => Math.max(0, numberOf(value));

/** Rounds a finished amount to fils, halves upwards. */
export function r3(amount: unknown): number {
  // `|| 0` turns the -0 of a tiny negative amount into 0, which screens would show as "-0.000".
  return Math.round(numberOf(amount) * 1000) / 1000 || 0;
}

/** Whether two amounts are the same to the fils, whatever their sums have left over. */
export const isSameAmount = (one: number, other: number): boolean => Math.abs(one - other) <= HALF_FILS + EPS;

/** What may lie between two totals whose parts were rounded each by itself. */
export const ROUNDING = 0.01;

export const sumOf = (amounts: number[]): number => amounts.reduce((sum, amount) => sum + amount, 0);

/** What is less than this is nobody's share of a bill: it is left from dividing. */
const LEAST_SHARE = 0.005;

/** Whether anything of a bill is paid yet, or left to pay. */
export const isAnything = (amount: number): boolean => amount > 0.004;

/** Whether an amount leaves a share of what is due. */
export const fallsShort = (amount: number, due: number): boolean => amount < due - LEAST_SHARE - EPS;

/** Whether an amount leaves less than a share; one that leaves exactly that may still be taken. */
export const leavesNothing = (amount: number, due: number): boolean => amount > due - LEAST_SHARE + EPS;

/** No shop counts more, also in grams, or takes more at once. A barcode that is scanned into an amount is larger. */
export const LARGEST_FIGURE = 1e9;

export const isPlausible = (figure: number): boolean => Math.abs(figure) <= LARGEST_FIGURE;
