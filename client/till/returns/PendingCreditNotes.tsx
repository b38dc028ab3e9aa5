import { useState } from 'react';
import { api } from '../../app/api';
import { notifier } from '../../app/NotifyProvider';
import { useLang } from '../../i18n/language';
import { Button } from '../../ui/Button';
import { Money } from '../../ui/Figures';
import { ltr } from '../../ui/format';
import { Note } from '../../ui/States';
import type { PendingCreditNote } from './useReturn';

type Props = {
  returns: (PendingCreditNote & { jofotara_status?: string | null })[];
  extraHeaders?: Record<string, string>;
};

type Resent = {
  success?: boolean;
  error?: string;
  jofotara?: { jofotara_invoice_number?: string | null; jofotara_error?: string | null } | null;
};

/** Earlier returns whose credit note the national billing system does not have yet. */
export function PendingCreditNotes({ returns, extraHeaders }: Props) {
  const { t } = useLang();
  const { notify } = notifier();
  const [sent, setSent] = useState<string[]>([]);
  const [sending, setSending] = useState('');
  const pending = returns.filter(
    ({ id, jofotara_status }) => jofotara_status === 'pending' && !sent.includes(id),
  );

  async function resend(id: string) {
    setSending(id);
    const reply = await api.post<Resent>(`/api/jofotara/resend-return/${encodeURIComponent(id)}`, undefined, {
      as: 'staff',
      headers: extraHeaders,
      failure: t('The credit note was not accepted yet.'),
    });
    setSending('');
    const { success, error, jofotara }: Resent = reply.data ?? {};
    if (reply.ok && success) {
      setSent([...sent, id]);
      const no = ltr(jofotara?.jofotara_invoice_number ?? '');
      return notify(t('Credit note filed with JoFotara. ({no})', { no }), 'success');
    }
    const reason = reply.ok ? error || t('The credit note was not accepted yet.') : reply.error;
    notify(jofotara?.jofotara_error || reason, 'error');
  }

  return pending.map(({ id, amount }) => (
    <Note key={id} tone="warn">
      <div className="flex flex-wrap items-center gap-2">
        <span className="me-auto">
          {t('A previous return has a pending credit note.')} <Money value={amount} />
        </span>
        <Button busy={sending === id} disabled={sending !== ''} onClick={() => resend(id)}>
          {t('Resend credit note')}
        </Button>
      </div>
    </Note>
  ));
}
