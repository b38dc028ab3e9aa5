import type { Ask } from './visitor';

const MATERIALS = [
  { name: 'حليب شوفان', unit: 'L', min_level: 4, par_level: 12, opening_qty: 6, opening_cost: 1.85 },
  { name: 'شراب كراميل', unit: 'L', min_level: 1, opening_qty: 2, opening_cost: 6.5 },
  { name: 'فستق حلبي', unit: 'كيلو', opening_qty: 1.5, opening_cost: 14 },
];

/** New materials that wait to be imported. */
export const stageMaterials = (ask: Ask) => ask('web/items-staging', { items: MATERIALS });
