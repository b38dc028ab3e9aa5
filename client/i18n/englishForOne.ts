/** How a counted English text reads when there is one. The Arabic forms stand in each area's file. */
export const englishForOne: Record<string, string> = {
  '{n} screens': '{n} screen',
  '{n} reports': '{n} report',
  'Import {n} products': 'Import {n} product',
  'Delete {n} products?': 'Delete {n} product?',
  'Apply to {n} products': 'Apply to {n} product',
  '{n} orders a month': '{n} order a month',
  '{n} stations': '{n} station',
  '{n} days': '{n} day',
  '{n} branches': '{n} branch',
  '{n} tills': '{n} till',
  '{n} materials': '{n} material',
  '{n} shifts counted': '{n} shift counted',
  'Void {n} orders?': 'Void {n} order?',
  '{n} items': '{n} item',
  '{n} orders': '{n} order',
  '{n} kitchen tickets did not print': '{n} kitchen ticket did not print',
  '{n} cancelled invoices in this period are excluded.': '{n} cancelled invoice in this period is excluded.',
  '{n} voided rows fall in this period and are excluded.':
    '{n} voided row falls in this period and is excluded.',
  '{n} rows': '{n} row',
  '{n} invoices, net of refunds': '{n} invoice, net of refunds',
  '{n} shifts': '{n} shift',
  '{n} business days': '{n} business day',
  '{n} refunds': '{n} refund',
  '{n} write-offs': '{n} write-off',
  'In {n} locations': 'In {n} location',
  '{n} need ordering': '{n} needs ordering',
  '{n} items moved': '{n} item moved',
  'Add {n} rows': 'Add {n} row',
  'Import {n} rows': 'Import {n} row',
  'The total is partial: {n} items have no recorded cost yet and count as 0. They get a cost on their next priced purchase.':
    'The total is partial: {n} item has no recorded cost yet and counts as 0. It gets a cost on its next priced purchase.',
  '{n} items added.': '{n} item added.',
  '{n} tables added': '{n} table added',
  '{n} tables': '{n} table',
  '{n} tables updated': '{n} table updated',
  '{n} tables still have guests and were left alone: {names}':
    '{n} table still has guests and was left alone: {names}',
  '{n} tables deleted': '{n} table deleted',
  '{n} guests': '{n} guest',
  '{n} items waiting': '{n} item waiting',
  '{n} items shown': '{n} item shown',
  'Sorted {n} items': 'Sorted {n} item',
  'Sorted {n} items ({channel})': 'Sorted {n} item ({channel})',
  '{n} digits entered': '{n} digit entered',
  '{n} tables handed to {name}': '{n} table handed to {name}',
  'Hand {n} tables to {name}': 'Hand {n} table to {name}',
  'You still have {n} open tables': 'You still have {n} open table',
  'Recorded — {n} items, value {v}.': 'Recorded — {n} item, value {v}.',
  '{n} rows stopped retrying — contact support.': '{n} row stopped retrying — contact support.',
  '{n} invoices': '{n} invoice',
  'Received — {n} products restocked.': 'Received — {n} product restocked.',
  '{count} products at or below the alert threshold.': '{count} product at or below the alert threshold.',
  'Added {added} units. New stock: {stock}.': 'Added {added} unit. New stock: {stock}.',
  'Will add {n} units to stock.': 'Will add {n} unit to stock.',
  '{n} items added · {m} already existed and were left untouched.':
    '{n} item added · {m} already existed and were left untouched.',
  'Stock allows {n} batches now': 'Stock allows {n} batch now',
  '{n} batches': '{n} batch',
  '{counted} items counted, {variance} with a difference. Stock will be corrected to the counted quantities; uncounted items stay as they are.':
    '{counted} item counted, {variance} with a difference. Stock will be corrected to the counted quantity; uncounted items stay as they are.',
  'Stocktake applied — {n} items corrected.': 'Stocktake applied — {n} item corrected.',
  'Copied {n} product prices.': 'Copied {n} product price.',
  '{n} rows detected': '{n} row detected',
  '{n} recipes linked': '{n} recipe linked',
  '{n} ingredients created': '{n} ingredient created',
  '{n} errors': '{n} error',
  'Import {n} recipe rows': 'Import {n} recipe row',
  'Name, stock and cost of every matched product will be SET to the file values ({n} rows). This cannot be undone from here.':
    'Name, stock and cost of every matched product will be SET to the file values ({n} row). This cannot be undone from here.',
  '{n} labels ready to print.': '{n} label ready to print.',
  '{deleted} products deleted.': '{deleted} product deleted.',
  '{n} products could not be deleted.': '{n} product could not be deleted.',
  'This will permanently delete {n} products. This cannot be undone.':
    'This will permanently delete {n} product. This cannot be undone.',
  'Last 30 days: {orders} orders · {amount} granted': 'Last 30 days: {orders} order · {amount} granted',
  'Ingredient added to {added} products ({updated} updated, {skipped} skipped).':
    'Ingredient added to {added} product ({updated} updated, {skipped} skipped).',
  'Adds one ingredient to the recipe of {n} selected products, without touching their other ingredients.':
    'Adds one ingredient to the recipe of {n} selected product, without touching its other ingredients.',
  '{n} orders will be marked as voided and their stock returned to inventory. They stay visible in the log and reports. Orders already sent to JoFotara are skipped.':
    '{n} order will be marked as voided and its stock returned to inventory. It stays visible in the log and reports. An order already sent to JoFotara is skipped.',
  '{voided} orders voided.': '{voided} order voided.',
  '{n} orders with returns were skipped.': '{n} order with returns was skipped.',
  '{n} orders with part payments were skipped.': '{n} order with part payments was skipped.',
  '{n} orders had changed meanwhile and were skipped. Look at them again.':
    '{n} order had changed meanwhile and was skipped. Look at it again.',
  '{n} orders were not found.': '{n} order was not found.',
  '{n} orders could not be voided.': '{n} order could not be voided.',
  '{n} of {total} shifts were counted': '{n} of {total} shifts was counted',
  'Within {n} minutes': 'Within {n} minute',
  '{n} reports, grouped by the question they answer.': '{n} report, grouped by the question it answers.',
  '{n} matching reports': '{n} matching report',
  '{n} materials will run out within a few days — order soon.':
    '{n} material will run out within a few days — order soon.',
  '{n} items with zero sales': '{n} item with zero sales',
  '{n} products have an incomplete cost (a raw material has no recorded price), so their margin is over-stated.':
    '{n} product has an incomplete cost (a raw material has no recorded price), so its margin is over-stated.',
  '{n} of {total} voids predate the void audit trail, so who and when are inferred from the order itself.':
    '{n} of {total} voids predates the void audit trail, so who and when are inferred from the order itself.',
  'Updated {n} invoices (+{amount} cost).': 'Updated {n} invoice (+{amount} cost).',
  '{n} invoices in this window were saved with zero cost; recomputing with today’s recipes adds {amount} of cost.':
    '{n} invoice in this window was saved with zero cost; recomputing with today’s recipes adds {amount} of cost.',
  '{n} invoices would stay at zero — their recipes or material costs are still missing.':
    '{n} invoice would stay at zero — its recipes or material costs are still missing.',
  '{n} invoices with refunds are skipped.': '{n} invoice with refunds is skipped.',
  'See the {n} loss-making invoices': 'See the loss-making invoice',
  '{n} tables used': '{n} table used',
  'From opening the order to printing the bill, over {n} orders that have both stamps.':
    'From opening the order to printing the bill, over {n} order that has both stamps.',
  '{n} names are already taken. You can skip them and add the rest.':
    '{n} name is already taken. You can skip it and add the rest.',
  'Branch "{name}" created — {n} inventory items seeded.':
    'Branch "{name}" created — {n} inventory item seeded.',
  'Warehouse "{name}" created — {n} inventory items seeded.':
    'Warehouse "{name}" created — {n} inventory item seeded.',
};
