import { useRef, useState } from 'react';
import { api } from '../../app/api';
import { notifier } from '../../app/NotifyProvider';
import { REPORT_WITHIN } from '../../app/useLoad';
import { translate } from '../../i18n/language';

/** A report that opens over its list once it is there. When it fails, a notice says so and the list stays. */
export function useOpenedReport<Report>(kind: 'days' | 'shifts') {
  const [report, setReport] = useState<Report>();
  const [busy, setBusy] = useState(false);
  const latest = useRef(0);

  async function open(id: string) {
    const mine = ++latest.current;
    setBusy(true);
    const reply = await api.get<Report>(`/api/${kind}/${encodeURIComponent(id)}/report`, {
      as: 'staff',
      within: REPORT_WITHIN,
      failure: translate('Failed to load the report.'),
    });
    if (mine !== latest.current) return;
    setBusy(false);
    if (reply.ok) setReport(reply.data);
    else notifier().notify(reply.error, 'error');
  }

  return { report, busy, open, close: () => setReport(undefined) };
}
