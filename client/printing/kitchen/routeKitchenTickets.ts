import { groupedBy } from '../../../shared/groupedBy';
import type { OrderLine } from '../../../shared/orders/lines';
import { builtInName } from '../../app/builtInNames';
import { notifier } from '../../app/NotifyProvider';
import { translate as t } from '../../i18n/language';
import type { KitchenPrinters, ReceiptPrinter } from './kitchenPrinters';
import { groupLinesByPrinter, type PrinterGroup } from './printerGroups';
import { departmentsOf, isDueOn, type KitchenFailure, printTickets, type TicketFacts } from './printTickets';
import { type KitchenRouting, kitchenRouting } from './routing';

/** What the kitchen has to know of an order. */
export type KitchenOrder = Omit<TicketFacts, 'cancelled'> & {
  orderId: string;
  orderSeq: number | null;
  /** The lines as they were sold. */
  items: OrderLine[];
  /** The sales channel's own switch; on when missing. */
  kitchenEnabled?: boolean;
  /** Only when this order's receipt really prints: its printer then gets no second paper of the same order. */
  receiptWillPrint: boolean;
  /** A printer that did not print the first time; the others have theirs. */
  onlyOn?: string;
};

/** The bindings could not be read, so nobody knows which printer should have had the ticket. */
export const PRINTERS_UNKNOWN: KitchenFailure = {
  category: '',
  printer: '',
  reason: 'categories unavailable',
};

type Skipped = { category: string; reason: string };

/** Sends each kitchen printer its part of an order. Never throws; answers what did not come out. */
export async function routeKitchenTickets(
  printers: KitchenPrinters,
  order: KitchenOrder,
): Promise<KitchenFailure[]> {
  const routing = await kitchenRouting();
  if (!routing) return [PRINTERS_UNKNOWN];
  const { items, kitchenEnabled = true, receiptWillPrint, onlyOn, ...facts } = order;
  const groups = groupLinesByPrinter(items, routing.bindings);
  const receiptPrinter = await printers.receiptPrinter().catch(() => NO_PRINTER);

  const skipped: Skipped[] = [];
  const printed = groups.filter(group => {
    const reason = kitchenEnabled
      ? receiptWillPrint && group.device === receiptPrinter.name && `same device as receipt (${group.device})`
      : 'channel: print_kitchen_ticket off';
    if (reason) skipped.push({ category: departmentsOf(group), reason });
    return !reason;
  });
  if (!kitchenEnabled && groups.length > 0) warnOnceOfChannel(order.channelName);
  else if (receiptPrinter.isSystemDefault) warnOfSkipped(groups.filter(group => !printed.includes(group)));

  const cashierName = builtInName(facts.cashierName ?? '', t) || t('Cashier');
  const failures = await printTickets(printers, printed, { ...facts, cashierName }, routing, isDueOn(onlyOn));
  logRouting(order, routing, { groups, printed, skipped, failures, receiptPrinter });
  return failures;
}

const NO_PRINTER: ReceiptPrinter = { name: '', isSystemDefault: false };

let warnedOfChannel = false;

function warnOnceOfChannel(channel = ''): void {
  if (warnedOfChannel) return;
  warnedOfChannel = true;
  const text = t(
    'Channel "{channel}" is set to skip kitchen tickets, so none were printed. Enable "Kitchen ticket" for it in Sales Channels if this is unintended.',
    { channel },
  );
  notifier().notify(text, 'warning', t('Kitchen tickets are off for this channel'));
}

/** Nobody chose this printer for the receipts, so nobody knows that the kitchen loses its tickets to them. */
function warnOfSkipped(groups: PrinterGroup[]): void {
  for (const group of groups) {
    const text = t(
      'Kitchen ticket for {dept} was skipped: its printer "{printer}" is the Windows default the receipt also prints to. Pick the cashier printer explicitly in Printing Settings to separate them.',
      { dept: departmentsOf(group), printer: group.device },
    );
    notifier().notify(text, 'warning', t('Printing problem'));
  }
}

type Outcome = {
  groups: PrinterGroup[];
  printed: PrinterGroup[];
  skipped: Skipped[];
  failures: KitchenFailure[];
  receiptPrinter: ReceiptPrinter;
};

/** One line for whoever has to find out why a ticket came out elsewhere, or not at all. */
function logRouting(order: KitchenOrder, routing: KitchenRouting, outcome: Outcome): void {
  const { groups, printed, skipped, failures, receiptPrinter } = outcome;
  const hasFailed = ({ device }: PrinterGroup) => failures.some(({ printer }) => printer === device);
  const record = {
    order: order.orderId,
    channel: order.channelName || '(none)',
    orderType: order.orderTypeLabel || null,
    kitchenEnabled: order.kitchenEnabled ?? true,
    receiptWillPrint: order.receiptWillPrint,
    explicitReceiptPrinter: (!receiptPrinter.isSystemDefault && receiptPrinter.name) || null,
    osDefaultPrinter: (receiptPrinter.isSystemDefault && receiptPrinter.name) || null,
    bindings: routing.bindings.size,
    departments: departmentsIn(groups),
    devices: groups.map(({ device, sections }) => ({
      device,
      categories: sections.map(({ category }) => category),
      lines: sections.flatMap(({ items }) => items).length,
    })),
    expo: routing.expoDevice || null,
    skipped,
    printed: printed
      .filter(group => !hasFailed(group))
      .map(group => `${departmentsOf(group)} → ${group.device}`),
  };
  console.info('[kitchen-routing]', JSON.stringify(record));
}

function departmentsIn(groups: PrinterGroup[]) {
  const sections = groups.flatMap(group => group.sections.map(section => ({ ...section, ...group })));
  return [...groupedBy(sections, ({ category }) => category)].map(([category, printed]) => ({
    category,
    devices: printed.map(({ device }) => device),
    lines: printed[0]!.items.length,
  }));
}
