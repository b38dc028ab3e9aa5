import { expect, test } from 'vitest';
import type { Prep } from '../../../shared/stock/preps';
import { runPreview } from './runForm';

test('the cost shown before a run includes a pinch of saffron', () => {
  const line = { name: '', unit: 'kg', available: 0.3, cost_known: true };
  const prep = {
    lines: [
      { ...line, inventory_id: 'garlic', quantity: 0.1, unit_cost: 2 },
      { ...line, inventory_id: 'saffron', quantity: 0.0004, unit_cost: 3000 },
    ],
    outputs: [{ key: 'primary', type: 'primary', quantity: 1, unit: 'kg' }],
  } as unknown as Prep;
  const { inputs, split } = runPreview(prep, { batches: '3', inputs: {}, outputs: {} });
  expect(split.total_cost).toBeCloseTo(4.2, 9);
  expect(inputs[0]!.quantity).toBe(0.3);
});
