import { groupedBy } from '../../../shared/groupedBy';
import type { DueJob, PrintAckRequest, PrintedOn } from '../../../shared/kitchen';
import { normalizeOrderType } from '../../../shared/orders/orderTypes';
import { api } from '../../app/api';
import { paperUnderWay, whileUnderWay } from '../../app/leaving/paperUnderWay';
import { notifier } from '../../app/notifier';
import { builtInNames } from '../../app/shop/builtInNames';
import { orderTypeLabels } from '../../app/shop/orderTypeLabels';
import { translate as t } from '../../i18n/language';
import { storedText } from '../../i18n/texts';
import type { ReceiptData } from '../../receipts/receiptData';
import { formatShortTime, momentOf } from '../../ui/format';
import { acknowledgePaper, jobPath, paperTill } from '../duePaper';
import { type PrintOutcome, reasonOf } from '../printOutcome';
import { tableLabelOf } from './jobs';
import type { KitchenPrinters } from './kitchenPrinters';
import { groupLinesByPrinter, type PrinterGroup } from './printerGroups';
import { ackOf, departmentsOf, printTickets, type TicketFacts } from './printTickets';
import { tellKitchenProblems } from './problems';
import { type KitchenRouting, kitchenRouting } from './routing';

const ANSWER_WITHIN = 15_000;
const MOST_REMEMBERED = 200;

/** Prints the paper that is due: what other devices have ordered, and what this till could not print at once. */
export function createJobPrinter(
  printers: KitchenPrinters,
  printReceipt: (stored: Partial<ReceiptData>) => Promise<PrintOutcome>,
): (orderId?: string) => Promise<void> {
  /** What each job has on paper, for one that is served again because the server did not hear of it. */
  const printed = new Map<string, PrintedOn>();
  /** What a reload, a crash or a power cut has interrupted is due again. */
  let resumes = true;

  /**
   * The server hands each job to one pass, so that passes need not wait for each other's printers. Who names an order
   * waits for its paper alone.
   */
  async function printDueJobs(orderId?: string): Promise<void> {
    const path = `${jobPath('pending')}?till=${paperTill()}${resumes ? '&resume=true' : ''}`;
    const resumed = resumes;
    resumes = false;
    const due = await api.get<DueJob[]>(path, { fresh: true, within: ANSWER_WITHIN });
    if (!due.ok || !Array.isArray(due.data)) {
      resumes ||= resumed;
      return;
    }
    // The list may hand out what the page is printing already.
    const jobs = due.data.filter(({ id }) => !paperUnderWay.has(id));
    const routing = jobs.length > 0 && (await kitchenRouting());
    if (!routing) return; // they are handed out again
    // A cancel comes out after the ticket that it takes back.
    const ofOrders = [...groupedBy(jobs, ({ order_id }) => order_id)];
    const printing = ofOrders.map(async ([, inTurn]) => {
      for (const job of inTurn) await settle(job, routing);
    });
    await Promise.all(printing.filter((_, at) => !orderId || ofOrders[at]![0] === orderId));
  }

  const settle = (job: DueJob, routing: KitchenRouting): Promise<void> =>
    whileUnderWay(job.id, async () => {
      const outcome = job.kind === 'receipt' ? await printStored(job) : await print(job, routing);
      const { ok } = await acknowledgePaper(job.id, outcome);
      if (outcome.ok && ok) printed.delete(job.id);
    }).catch(error => console.error('[Kitchen jobs]', error));

  async function printStored({ items: [receipt] }: DueJob): Promise<PrintAckRequest> {
    const outcome = await printReceipt(receipt as Partial<ReceiptData>);
    return outcome.ok ? { ok: true } : { ok: false, reason: reasonOf(outcome) };
  }

  async function print(job: DueJob, routing: KitchenRouting): Promise<PrintAckRequest> {
    const before = { ...job.printed, ...printed.get(job.id) };
    const groups = groupLinesByPrinter(job.items, routing.bindings);
    if (groups.length === 0 && Object.keys(before).length === 0) return unbound(job);
    const facts = factsOf(job);
    const outcome = await printTickets(printers, { id: job.id, groups, facts, routing, printed: before });
    remember(job.id, outcome.printed);
    if (!job.till) for (const group of outcome.done) tellPrinted(job, group);
    // A job that comes back as failed was told of the first time, and stands on the banner.
    if (job.status !== 'failed') tellKitchenProblems(outcome.failures, job.kind === 'cancel');
    return ackOf(outcome);
  }

  function remember(job: string, on: PrintedOn): void {
    printed.set(job, on);
    if (printed.size > MOST_REMEMBERED) printed.delete(printed.keys().next().value!);
  }

  return printDueJobs;
}

/** No printer here serves any of its departments. Trying again would not help, so the job is done. */
function unbound({ items, order_waiter_name }: DueJob): PrintAckRequest {
  const categories = [...new Set(items.map(({ category }) => category?.trim()))].filter(Boolean);
  const text = t(
    'Waiter order for {cats} has no kitchen printer on this device — bind the department in Printing Settings.',
    { cats: builtInNames(categories.join(' · '), t) || '—' },
  );
  // Whoever rings up at a till sees what they sell; a waiter relies on the kitchen.
  if (order_waiter_name) notifier().notify(text, 'warning', t('Waiter order'));
  return { ok: true, reason: `unbound: ${categories.join(', ')}` };
}

function factsOf(job: DueJob): TicketFacts {
  const type = normalizeOrderType(job.order_type);
  const waiter = job.order_waiter_name || (job.till ? '' : job.created_by);
  const dueAt = formatShortTime(job.order_due_at);
  return {
    orderId: job.order_id,
    orderSeq: job.order_seq,
    date: momentOf(job.ordered_at) ?? undefined,
    cashierName: job.created_by,
    cancelled: job.kind === 'cancel',
    orderTypeLabel: type ? t(orderTypeLabels[type]) : '',
    channelName: job.channel_name ?? '',
    tableLabel: tableLabelOf(job),
    zoneLabel: job.table_zone ? t('Hall: {name}', { name: job.table_zone }) : '',
    waiterLabel: waiter && t('Waiter: {name}', { name: storedText(waiter) }),
    dueLabel: dueAt && t('Pickup {time}', { time: dueAt }),
  };
}

function tellPrinted(job: DueJob, group: PrinterGroup): void {
  const facts = { dept: builtInNames(departmentsOf(group), t), printer: group.device };
  const text =
    job.kind === 'cancel'
      ? t('Waiter removed an item — {dept} cancel slip sent to "{printer}".', facts)
      : t('Waiter order — {dept} ticket sent to "{printer}".', facts);
  notifier().notify(text, 'success', tableLabelOf(job) || t('Waiter order'));
}
