import { expect, test } from 'vitest';
import { listedItems } from './valuation';

const item = (name: string, category: string) => ({ name, category, value: 1 }) as never;

test.each(['جبنه', ' البان '])(
  'the valuation finds "%s" whichever alef or final heh it is written with',
  typed => {
    expect(listedItems([item('جبنة بيضاء', 'ألبان'), item('Tea', '')], typed, 'name')).toHaveLength(1);
  },
);
