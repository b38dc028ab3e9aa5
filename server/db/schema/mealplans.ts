import { index, type Table, table, uniqueIndex } from './table';

/**
 * Meal plans, who holds them and which meals are left. Foreign keys are declared but never enforced:
 * whoever deletes a row deletes what hangs on it.
 */
export const mealPlanTables: Table[] = [
  table(
    'subscribers',
    `
      id INTEGER PRIMARY KEY AUTOINCREMENT
      name TEXT NOT NULL
      phone TEXT UNIQUE NOT NULL
      notes TEXT
      created_at DATETIME DEFAULT CURRENT_TIMESTAMP
    `,
  ),

  table(
    'subscription_plans',
    `
      id INTEGER PRIMARY KEY AUTOINCREMENT
      name TEXT NOT NULL
      price REAL NOT NULL
      duration_days INTEGER NOT NULL DEFAULT 30
      notes TEXT
      created_at DATETIME DEFAULT CURRENT_TIMESTAMP
    `,
  ),

  table(
    'plan_meal_items',
    `
      id INTEGER PRIMARY KEY AUTOINCREMENT
      plan_id INTEGER NOT NULL REFERENCES subscription_plans(id) ON DELETE CASCADE
      meal_label TEXT NOT NULL
      quantity INTEGER NOT NULL DEFAULT 0
    `,
    [index('idx_plan_meals_plan', 'plan_id')],
  ),

  table(
    'active_subscriptions',
    `
      id INTEGER PRIMARY KEY AUTOINCREMENT
      subscriber_id INTEGER NOT NULL REFERENCES subscribers(id)
      plan_id INTEGER NOT NULL REFERENCES subscription_plans(id)
      start_date DATE NOT NULL
      end_date DATE NOT NULL
      is_active INTEGER NOT NULL DEFAULT 1 -- stays 1 when the plan expires
      order_id TEXT DEFAULT ''
      created_at DATETIME DEFAULT CURRENT_TIMESTAMP
    `,
    [index('idx_active_subs_subscriber', 'subscriber_id')],
  ),

  table(
    'subscription_balance',
    `
      id INTEGER PRIMARY KEY AUTOINCREMENT
      active_subscription_id INTEGER NOT NULL REFERENCES active_subscriptions(id) ON DELETE CASCADE
      meal_label TEXT NOT NULL
      total_quantity INTEGER NOT NULL
      used_quantity INTEGER NOT NULL DEFAULT 0
      used_elsewhere INTEGER NOT NULL DEFAULT 0 -- meals that other branches have served, as the cloud tells a desktop
    `,
    [
      index('idx_sub_balance_active', 'active_subscription_id'),
      uniqueIndex('idx_sub_balance_sub_label', 'active_subscription_id, meal_label'),
    ],
  ),

  table(
    'subscription_usage_log',
    `
      id INTEGER PRIMARY KEY AUTOINCREMENT
      active_subscription_id INTEGER NOT NULL REFERENCES active_subscriptions(id)
      subscriber_id INTEGER NOT NULL
      subscriber_name TEXT NOT NULL
      meal_label TEXT NOT NULL
      quantity_deducted INTEGER NOT NULL DEFAULT 1
      order_id TEXT
      used_at DATETIME DEFAULT CURRENT_TIMESTAMP
      client_redemption_id TEXT NOT NULL DEFAULT '' -- a repeated request redeems once
    `,
    [
      index('idx_usage_log_subscriber', 'subscriber_id'),
      index('idx_usage_log_used_at', 'used_at'),
      index('idx_usage_log_order', 'order_id'),
      uniqueIndex('idx_usage_log_redemption', 'client_redemption_id', "client_redemption_id <> ''"),
    ],
  ),
];
