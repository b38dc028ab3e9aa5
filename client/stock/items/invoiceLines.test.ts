import { expect, test } from 'vitest';
import { unitOf, unitsFor } from './invoiceLines';

test.each([
  { kept: 'حبة', chosen: 'كرتون', counted: 'كرتون' },
  { kept: 'حبة', chosen: 'علبة', counted: 'علبة' },
  { kept: 'حبة', chosen: '', counted: 'حبة' },
  { kept: 'غرام', chosen: '', counted: 'كيلو' },
  { kept: 'كيلو', chosen: '', counted: 'كيلو' },
  { kept: '', chosen: '', counted: '' },
])(
  'a line whose unit "$chosen" was chosen before its item, which is kept in "$kept", counts "$counted"',
  ({ kept, chosen, counted }) => {
    const line = { key: 1, name: 'Cola', quantity: '10', cost: '60', unit: chosen };
    expect(unitOf(line, unitsFor({ unit: kept }, line))).toBe(counted);
  },
);
