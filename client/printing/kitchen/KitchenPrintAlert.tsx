import { PrinterX, RotateCw, X } from 'lucide-react';
import { useState } from 'react';
import type { PrintProblem } from '../../../shared/kitchen';
import { formatOrderRef } from '../../../shared/orders/reference';
import type { DoneReply } from '../../../shared/replies';
import { api } from '../../app/api';
import { notifier } from '../../app/NotifyProvider';
import { useAfterWrites } from '../../app/useAfterWrites';
import { usePolled } from '../../app/usePolled';
import { type Translate, useLang } from '../../i18n/language';
import { Banner } from '../../ui/Banner';
import { Button, IconButton } from '../../ui/Button';
import { Num } from '../../ui/Figures';
import { formatTime, ltr } from '../../ui/format';
import { jobPath, tableLabelOf } from './jobs';
import { printDueJobs, useKitchenJobPrinter } from './useKitchenJobPrinter';

const POLL = 15_000;
/** A ticket that fails is on the banner before its notice goes. */
const PRINTED_OR_NOT = /kitchen-print-jobs\/[^/]+\/ack/;
/** The network's words for a printer that is off or unplugged, which mean nothing to a cashier. */
const NOT_REACHED = /tcp: .*(ECONN|EHOST|ENET|ETIMEDOUT|timeout|timed out).*/;
/** The desktop program's words for a printer that this computer does not have. */
const NOT_INSTALLED = /printer-not-found: "(.*?)"/g;

/** For a device that reaches the kitchen's printers: it prints the queue, and shows what did not come out. */
export function KitchenQueue() {
  useKitchenJobPrinter();
  return <KitchenPrintAlert />;
}

function KitchenPrintAlert() {
  const { t } = useLang();
  const { data: problems = [], refresh } = usePolled<PrintProblem[]>(jobPath('problems'), POLL);
  useAfterWrites(PRINTED_OR_NOT, refresh);
  const [busy, setBusy] = useState(false);
  const [listed, setListed] = useState(false);
  const [first] = problems;
  if (!first) return null;
  const several = problems.length > 1;

  async function act(action: '/retry' | '/dismiss', jobs: PrintProblem[]) {
    setBusy(true);
    const replies = await Promise.all(
      jobs.map(({ id }) => api.post<DoneReply>(jobPath(id, action), undefined, { within: POLL })),
    );
    // 409: the job has been printed or taken up meanwhile.
    const failure = replies.find(reply => !reply.ok && reply.status !== 409);
    if (failure && !failure.ok) notifier().notify(failure.error, 'error');
    if (action === '/retry') void printDueJobs();
    await refresh();
    setBusy(false);
  }

  const actions = (
    <fieldset disabled={busy} className="flex flex-wrap justify-end gap-2">
      {several && (
        <Button aria-expanded={listed} onClick={() => setListed(!listed)}>
          {t('Details')}
        </Button>
      )}
      <Button icon={RotateCw} busy={busy} onClick={() => act('/retry', problems)}>
        {t('Reprint all')}
      </Button>
      <Button onClick={() => act('/dismiss', problems)}>{t('Dismiss all')}</Button>
    </fieldset>
  );
  const title = several
    ? t('{n} kitchen tickets did not print', { n: problems.length })
    : t('A kitchen ticket did not print');

  return (
    <>
      <Banner tone="bad" icon={PrinterX} title={title} actions={actions} urgent>
        {describe(first, t)}
      </Banner>
      {several && listed && (
        <ul className="max-h-60 flex-none overflow-auto border-b border-line bg-panel" data-print-hide>
          {problems.map(job => (
            <li key={job.id} className="flex items-center gap-3 px-4 py-1">
              <Num className="tv-quiet">{formatTime(job.created_at)}</Num>
              <span className="min-w-0 flex-1">{describe(job, t)}</span>
              <Button icon={RotateCw} disabled={busy} onClick={() => act('/retry', [job])}>
                {t('Reprint ticket')}
              </Button>
              <IconButton
                icon={X}
                label={t('Dismiss')}
                disabled={busy}
                onClick={() => act('/dismiss', [job])}
              />
            </li>
          ))}
        </ul>
      )}
    </>
  );
}

function describe(job: PrintProblem, t: Translate): string {
  const ref = ltr(formatOrderRef(job.order_seq, job.order_id));
  const label = job.kind === 'cancel' ? t('Cancel slip {ref}', { ref }) : t('Waiter order {ref}', { ref });
  const silent = t('Printer did not answer');
  const missing = (_: string, printer: string) =>
    t('Printer "{printer}" is not on this computer. Choose another in Printing Settings.', { printer });
  const reason =
    job.status === 'stale'
      ? t('Queued while the till app was closed or asleep')
      : job.fail_reason?.replace(NOT_REACHED, silent).replace(NOT_INSTALLED, missing) || silent;
  return `${[label, tableLabelOf(job)].filter(Boolean).join(' · ')} — ${reason}`;
}
