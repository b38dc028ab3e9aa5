import { expect, test } from 'vitest';
import { placeOf } from './layout';

test.each([
  { stored: [0, 0], index: 0, of: 1, drawn: [50, 50] },
  { stored: [0, 0], index: 2, of: 5, drawn: [77, 30] },
  { stored: [0, 0], index: 3, of: 5, drawn: [23, 70] },
  { stored: [0, 30], index: 3, of: 5, drawn: [0, 30] },
] as const)(
  'table $index of $of, stored at $stored, stands at $drawn',
  ({ stored: [pos_x, pos_y], index, of, drawn }) => {
    expect(placeOf({ pos_x, pos_y, shape: '' }, index, of)).toEqual({
      pos_x: drawn[0],
      pos_y: drawn[1],
      shape: 'square',
    });
  },
);
