import type { DueJob, PrintAckRequest } from '../../../shared/kitchen';
import { normalizeOrderType } from '../../../shared/orders/orderTypes';
import type { DoneReply } from '../../../shared/replies';
import { api } from '../../app/api';
import { notifier } from '../../app/NotifyProvider';
import { orderTypeLabels } from '../../app/orderTypeLabels';
import { translate as t } from '../../i18n/language';
import { formatShortTime } from '../../ui/format';
import { tellKitchenProblems } from '../notices';
import { jobPath, tableLabelOf } from './jobs';
import type { KitchenPrinters } from './kitchenPrinters';
import { groupLinesByPrinter, type PrinterGroup } from './printerGroups';
import { departmentsOf, printTickets, type TicketFacts } from './printTickets';
import { type KitchenRouting, kitchenRouting } from './routing';

const ANSWER_WITHIN = 15_000;
const MOST_REMEMBERED = 200;

/** Prints the tickets that devices without a printer have ordered. Answers one pass over the due jobs. */
export function createJobPrinter(printers: KitchenPrinters): () => Promise<void> {
  /** Which printers have had each job, so that a job that is served again prints nothing twice. */
  const printed = new Map<string, Set<string>>();
  let underWay = false;
  let askedAgain = false;

  async function pass() {
    const due = await api.get<DueJob[]>(jobPath('pending'), { fresh: true, within: ANSWER_WITHIN });
    if (!due.ok || !Array.isArray(due.data) || due.data.length === 0) return;
    const routing = await kitchenRouting();
    if (!routing) return; // the server hands the jobs out again
    for (const job of due.data) {
      const outcome = await print(job, routing);
      const ack = await api.post<DoneReply, PrintAckRequest>(jobPath(job.id, '/ack'), outcome, {
        within: ANSWER_WITHIN,
      });
      if (outcome.ok && ack.ok) printed.delete(job.id);
    }
  }

  async function print(job: DueJob, routing: KitchenRouting): Promise<PrintAckRequest> {
    const groups = groupLinesByPrinter(job.items, routing.bindings);
    if (groups.length === 0) return unbound(job);
    const done = printersDoneWith(job.id);
    const isDue = ({ device }: PrinterGroup) => !done.has(device);
    const failures = await printTickets(printers, groups, factsOf(job), routing, isDue);
    for (const group of groups.filter(isDue)) {
      if (failures.some(({ printer }) => printer === group.device)) continue;
      done.add(group.device);
      tellPrinted(job, group);
    }
    // A job that comes back as failed was told of the first time, and stands on the banner.
    if (job.status !== 'failed') tellKitchenProblems(failures, job.kind === 'cancel');
    const last = failures.at(-1);
    return last ? { ok: false, reason: `${last.category}: ${last.reason}` } : { ok: true };
  }

  function printersDoneWith(jobId: string): Set<string> {
    if (!printed.has(jobId)) printed.set(jobId, new Set());
    if (printed.size > MOST_REMEMBERED) printed.delete(printed.keys().next().value!);
    return printed.get(jobId)!;
  }

  return async () => {
    // A job that is announced while another prints must not wait for the next poll, which may be a minute away.
    askedAgain = true;
    if (underWay) return;
    underWay = true;
    while (askedAgain) {
      askedAgain = false;
      await pass().catch(error => console.error('[Kitchen jobs]', error));
    }
    underWay = false;
  };
}

/** No printer here serves any of its departments. Trying again would not help, so the job is done. */
function unbound({ items }: DueJob): PrintAckRequest {
  const categories = [...new Set(items.map(({ category }) => category?.trim()))].filter(Boolean);
  const text = t(
    'Waiter order for {cats} has no kitchen printer on this device — bind the department in Printing Settings.',
    { cats: categories.join(' · ') || '—' },
  );
  notifier().notify(text, 'warning', t('Waiter order'));
  return { ok: true, reason: `unbound: ${categories.join(', ')}` };
}

function factsOf(job: DueJob): TicketFacts {
  const type = normalizeOrderType(job.order_type);
  const waiter = job.order_waiter_name || job.created_by;
  const dueAt = formatShortTime(job.order_due_at);
  return {
    orderId: job.order_id,
    orderSeq: job.order_seq,
    cashierName: job.created_by,
    cancelled: job.kind === 'cancel',
    orderTypeLabel: type ? t(orderTypeLabels[type]) : '',
    channelName: job.channel_name ?? '',
    tableLabel: tableLabelOf(job),
    zoneLabel: job.table_zone ? t('Hall: {name}', { name: job.table_zone }) : '',
    waiterLabel: waiter && t('Waiter: {name}', { name: waiter }),
    dueLabel: dueAt && t('Pickup {time}', { time: dueAt }),
  };
}

function tellPrinted(job: DueJob, group: PrinterGroup): void {
  const facts = { dept: departmentsOf(group), printer: group.device };
  const text =
    job.kind === 'cancel'
      ? t('Waiter removed an item — {dept} cancel slip sent to "{printer}".', facts)
      : t('Waiter order — {dept} ticket sent to "{printer}".', facts);
  notifier().notify(text, 'success', tableLabelOf(job) || t('Waiter order'));
}
