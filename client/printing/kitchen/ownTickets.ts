import { newIdempotencyKey } from '../../app/callerId';
import { whileUnderWay } from '../../app/leaving/paperUnderWay';
import { notifier } from '../../app/notifier';
import { builtInName, builtInNames } from '../../app/shop/builtInNames';
import { translate as t } from '../../i18n/language';
import { acknowledgePaper, keepDuePaper } from '../duePaper';
import type { KitchenOrder } from './kitchenOrder';
import type { KitchenPrinters } from './kitchenPrinters';
import { logRouting, type Skipped } from './logRouting';
import { groupLinesByPrinter, type PrinterGroup } from './printerGroups';
import { ackOf, departmentsOf, printTickets, type TicketsOutcome } from './printTickets';
import { tellKitchenProblems } from './problems';
import { type KitchenRouting, kitchenRouting } from './routing';
import { inTodaysCategories } from './todaysCategories';
import { printDueJobs } from './useKitchenJobPrinter';

/**
 * Sends each kitchen printer its part of an order of this till. What does not come out is tried again, and stands on
 * the banner. Never throws.
 */
export function printOwnTickets(printers: KitchenPrinters, order: KitchenOrder): Promise<void> {
  const id = newIdempotencyKey();
  return whileUnderWay(id, () => printTheirParts(id, printers, order));
}

async function printTheirParts(id: string, printers: KitchenPrinters, order: KitchenOrder): Promise<void> {
  const { items: sold, kitchenEnabled = true, receipt, ...facts } = order;
  const routing = await kitchenRouting();
  const dishes = sold.filter(({ id }) => !id || id !== routing?.feeProduct);
  const items = routing ? await inTodaysCategories(dishes, routing) : dishes;
  const groups = routing ? groupLinesByPrinter(items, routing.bindings) : [];
  if (routing && groups.length === 0) return;
  if (!kitchenEnabled) return switchedOff(order, groups, routing);

  facts.cashierName = builtInName(facts.cashierName ?? '', t) || t('Cashier');
  const keep = () =>
    keepDuePaper({
      id,
      order_id: order.orderId,
      kind: facts.cancelled ? 'cancel' : 'ticket',
      created_by: facts.cashierName ?? '',
      table_name: facts.tableLabel ?? '',
      items,
    });
  const kept = keep(); // the printers need not wait for its answer
  // What a cancel takes back may be on a ticket that still waits for its printer.
  if (facts.cancelled) await printDueJobs(order.orderId);
  const onReceipt = besideReceipt(printers, receipt);
  const outcome = routing
    ? await printTickets(printers, { id, groups, facts, routing, printed: {}, isNeedless: onReceipt.isOut })
    : PRINTERS_UNKNOWN;
  if (routing) {
    const { skipped, itsPrinter } = onReceipt;
    logRouting(order, routing, { groups, done: outcome.done, skipped, receiptPrinter: await itsPrinter });
  }

  const { failures } = outcome;
  const isKept = (await kept).ok || (failures.length > 0 && (await keep()).ok);
  tellKitchenProblems(failures, Boolean(facts.cancelled), isKept ? undefined : facts);
  await acknowledgePaper(id, ackOf(outcome)); // also when no answer came: the list may have it
}

/** The bindings could not be read, so nobody knows which printer should have had the ticket. */
const PRINTERS_UNKNOWN: TicketsOutcome = {
  printed: {},
  done: [],
  failures: [{ category: '', printer: '', reason: 'categories unavailable', unsent: true }],
};

/** The printer of the receipt waits for it: it prints a ticket as well only when the receipt has not come out. */
function besideReceipt(printers: KitchenPrinters, receipt: KitchenOrder['receipt']) {
  const itsPrinter = receipt && printers.receiptPrinter().catch(() => undefined);
  const skipped: Skipped[] = [];
  return {
    skipped,
    itsPrinter,
    async isOut(device: string, group: Pick<PrinterGroup, 'sections'>): Promise<boolean> {
      const printer = await itsPrinter;
      if (device !== printer?.name) return false;
      const outcome = await receipt;
      if (!outcome?.ok || outcome.skipped) return false;
      const category = departmentsOf(group);
      skipped.push({ category, device, reason: `same device as receipt (${device})` });
      if (printer.isSystemDefault) warnOfSkipped(builtInNames(category, t), device);
      return true;
    },
  };
}

let warnedOfChannel = false;

function switchedOff(order: KitchenOrder, groups: PrinterGroup[], routing: KitchenRouting | null): void {
  const reason = 'channel: print_kitchen_ticket off';
  const skipped = groups.map(group => ({ category: departmentsOf(group), device: group.device, reason }));
  if (routing) logRouting(order, routing, { groups, done: [], skipped, receiptPrinter: undefined });
  if (warnedOfChannel) return;
  warnedOfChannel = true;
  const text = t(
    'Channel "{channel}" is set to skip kitchen tickets, so none were printed. Enable "Kitchen ticket" for it in Sales Channels if this is unintended.',
    { channel: order.channelName ?? '' },
  );
  notifier().notify(text, 'warning', t('Kitchen tickets are off for this channel'));
}

/** Nobody chose this printer for the receipts, so nobody knows that the kitchen loses its tickets to them. */
function warnOfSkipped(dept: string, printer: string): void {
  const text = t(
    'Kitchen ticket for {dept} was skipped: its printer "{printer}" is the Windows default the receipt also prints to. Pick the cashier printer explicitly in Printing Settings to separate them.',
    { dept, printer },
  );
  notifier().notify(text, 'warning', t('Printing problem'));
}
