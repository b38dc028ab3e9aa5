import { expect, test } from 'vitest';
import { drawerExpected } from './cash';

test.each([
  { terms: { openingFloat: '100', cashSales: '25.5', cashOut: 5 }, expected: 120.5 },
  { terms: { openingFloat: 100, cashIn: 'much', cashTips: null, cashReturns: Number.NaN }, expected: 100 },
])('a drawer of $terms should hold $expected', ({ terms, expected }) => {
  expect(drawerExpected(terms as never)).toBe(expected);
});
