import { expect, test } from 'vitest';
import { amountText } from './amounts';

test.each([
  { quantity: 2.5, unit: 'كيلو', text: '2.5 كيلو' },
  { quantity: 0.005, unit: 'كيلو', text: '0.005 كيلو' },
  { quantity: -0.0025, unit: 'كيلو', text: '−2.5 غرام' }, // not 0.003 of a kilo
  { quantity: 0.0004, unit: 'لتر', text: '0.4 مل' },
  { quantity: 0.0004, unit: 'حبة', text: '0 حبة' },
])('$quantity $unit of an ingredient read as $text', ({ quantity, unit, text }) => {
  expect(amountText(quantity, unit).replace(/[\u2066-\u2069]/g, '')).toBe(text);
});
