import type { Transaction } from '../../server/db/contract';
import { insertRow } from '../../server/db/row';

/** Name, unit, cost of a unit, what is on hand, and the level at which it is low. */
const MATERIALS = {
  beans: ['بن محمّص', 'كيلو', 14, 6.5, 4],
  milk: ['حليب طازج', 'لتر', 1.1, 14, 20],
  tea: ['شاي أسود', 'كيلو', 9, 4, 1],
  oranges: ['برتقال', 'كيلو', 0.9, 18, 10],
  lemons: ['ليمون', 'كيلو', 1.2, 3, 5],
  flour: ['طحين', 'كيلو', 0.55, 50, 15],
  dough: ['عجينة مناقيش', 'كيلو', 0.6, 7, 0],
  zaatar: ['زعتر بلدي', 'كيلو', 7, 9, 1],
  cheese: ['جبنة بيضاء', 'كيلو', 5.5, 8, 3],
  chicken: ['صدر دجاج', 'كيلو', 4.8, 5, 3],
  water: ['ماء ٣٣٠ مل', 'حبة', 0.12, 190, 48],
  syrup: ['سيرب ورد', 'لتر', 6, 5, 0],
} as const;

const SHELVES: Record<string, Material[]> = {
  'قهوة وشاي': ['beans', 'tea', 'syrup'],
  مبرّدات: ['milk', 'cheese', 'chicken', 'dough'],
  فواكه: ['oranges', 'lemons'],
  'مواد جافة': ['flour', 'zaatar', 'water'],
};

export type Material = keyof typeof MATERIALS;

/** By the dish's English name. The dishes that are missing here have a typed cost, or none. */
const RECIPES: Record<string, Partial<Record<Material, number>>> = {
  Cappuccino: { beans: 0.018, milk: 0.2 },
  'Turkish coffee': { beans: 0.012 },
  'Mint tea': { tea: 0.006 },
  Latte: { beans: 0.018, milk: 0.28 },
  Espresso: { beans: 0.018 },
  Sahlab: { milk: 0.3 },
  'Iced Spanish latte': { beans: 0.02, milk: 0.35 },
  'Iced americano': { beans: 0.02 },
  'Mint lemonade': { lemons: 0.3 },
  'Fresh orange juice': { oranges: 0.9 },
  'Mineral water': { water: 1 },
  'Zaatar manakish': { dough: 0.15, zaatar: 0.02 },
  'Cheese manakish': { dough: 0.15, cheese: 0.08 },
  'Spinach pie': { dough: 0.18 },
  'Halloumi toast': { cheese: 0.14, flour: 0.1 },
  'Chicken club sandwich': { chicken: 0.3, cheese: 0.05, flour: 0.15 },
};

const TYPED_COSTS: Record<string, number> = {
  'Soft drink': 0.3,
  'Butter croissant': 0.65,
  'Falafel wrap': 0.45,
  'Nabulsi kunafa': 1.1,
  'Berry cheesecake': 2.8,
  'Chocolate cookie': 0.5,
};

export type Pantry = Record<Material, { id: string; name: string; unit: string; cost: number }>;

/** Gives the café stock and recipes. What it has already, by name, stays as it is. */
export async function stockPantry(tx: Transaction, at: string): Promise<Pantry> {
  const pantry = {} as Pantry;
  for (const [key, [name, unit, cost, quantity, min_level]] of Object.entries(MATERIALS)) {
    const known = await tx.get<{ id: string }>('SELECT id FROM inventory WHERE name = ?', name);
    const id = known?.id ?? `pantry-${key}`;
    const levels = { quantity, min_level, par_level: min_level * 3 };
    const category = Object.keys(SHELVES).find(shelf => SHELVES[shelf]!.includes(key as Material));
    if (!known)
      await insertRow(tx, 'inventory', {
        id,
        name,
        unit,
        category,
        avg_cost: cost,
        ...levels,
        lastUpdated: at,
      });
    pantry[key as Material] = { id, name, unit, cost };
  }
  const bare = await tx.all<{ id: string; menu_name_en: string }>(
    'SELECT id, menu_name_en FROM products WHERE id NOT IN (SELECT product_id FROM product_recipes)',
  );
  for (const { id: product_id, menu_name_en: english } of bare) {
    for (const [key, quantity] of Object.entries(RECIPES[english] ?? {})) {
      const inventory_id = pantry[key as Material].id;
      await insertRow(tx, 'product_recipes', {
        id: `${product_id}-${key}`,
        product_id,
        inventory_id,
        quantity,
      });
    }
    const typed = TYPED_COSTS[english];
    if (typed) await tx.run('UPDATE products SET cost = ? WHERE id = ?', typed, product_id);
  }
  return pantry;
}
