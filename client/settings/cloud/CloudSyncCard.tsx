import { Cloud, RefreshCw, Save } from 'lucide-react';
import { useState } from 'react';
import type { SyncProgress, SyncSettings } from '../../../shared/cloudSync';
import { api, NO_ANSWER } from '../../app/api';
import { useLoad } from '../../app/useLoad';
import { useSubmit } from '../../app/useSubmit';
import { Loaded } from '../../office/Loaded';
import { SettingsCard } from '../../office/SettingsCard';
import { Button } from '../../ui/Button';
import { Form } from '../../ui/Form';
import { formatDateTime, ltr } from '../../ui/format';
import { PasswordField } from '../../ui/PasswordField';
import { Note } from '../../ui/States';
import { Switch } from '../../ui/Switch';
import { TextField } from '../../ui/TextField';
import { Outcome, type OutcomeProps } from '../business/Outcome';

export function CloudSyncCard() {
  const settings = useLoad<SyncSettings>('/api/sync-settings');
  return (
    <SettingsCard
      icon={Cloud}
      title="المزامنة السحابية (متابعة عن بُعد)"
      description="يُلصق هنا مفتاح المحل لربط هذا الجهاز بلوحة متابعة المالك."
    >
      <Loaded of={settings}>{stored => <SyncForm stored={stored} reload={settings.refresh} />}</Loaded>
    </SettingsCard>
  );
}

const failureOf = ({ code, error }: { code: string; error: string }) => ({
  ok: false,
  text: code === NO_ANSWER ? 'خطأ في الشبكة.' : error,
});

function SyncForm({ stored, reload }: { stored: SyncSettings; reload: () => Promise<void> }) {
  const { business_id, ingest_url, pull_url, ingest_key_set, last_pull_at, last_pull_error } = stored;
  const [texts, setTexts] = useState({ business_id, ingest_url, pull_url, ingest_key: '' });
  const [enabled, setEnabled] = useState(Boolean(stored.enabled));
  const [outcome, setOutcome] = useState<OutcomeProps>();
  const saving = useSubmit(() =>
    api.put('/api/sync-settings', { ...texts, enabled }, { failure: 'فشل الحفظ.' }),
  );
  const syncing = useSubmit(() =>
    api.post<SyncProgress>('/api/sync-settings/push', undefined, { failure: 'فشلت المزامنة.' }),
  );
  const field = (name: keyof typeof texts) => ({
    value: texts[name],
    onChange: (text: string) => setTexts(old => ({ ...old, [name]: text })),
  });

  async function save() {
    setOutcome(undefined);
    const reply = await saving.submit();
    if (!reply) return;
    if (!reply.ok) return setOutcome(failureOf(reply));
    setTexts(old => ({ ...old, ingest_key: '' }));
    setOutcome({ ok: true, text: 'تم حفظ إعدادات المزامنة.' });
    await reload();
  }

  async function sync() {
    setOutcome(undefined);
    const reply = await syncing.submit();
    if (!reply) return;
    if (!reply.ok) return setOutcome(failureOf(reply));
    const { last_error, unsynced } = reply.data;
    const text = last_error ? `فشلت المزامنة: ${ltr(last_error)}` : `تمت المزامنة. المتبقّي: ${unsynced ?? 0}`;
    setOutcome({ ok: !last_error, text });
    await reload();
  }

  return (
    <Form onSave={save} className="grid gap-4">
      <Switch label="تفعيل المزامنة" checked={enabled} onChange={setEnabled} />
      <div className="grid items-start gap-4 md:grid-cols-2">
        <TextField kind="code" label="Business ID" placeholder="من حسابك السحابي" {...field('business_id')} />
        <PasswordField
          label="Ingest Key"
          hint={ingest_key_set ? '(محفوظ — اتركه فارغاً للإبقاء عليه)' : undefined}
          placeholder={ingest_key_set ? '••••••••••••' : 'مفتاح المحل'}
          {...field('ingest_key')}
        />
      </div>
      <TextField kind="web" label="Ingest URL" {...field('ingest_url')} />
      <TextField
        kind="web"
        label="Pull URL"
        hint="(المزامنة ثنائية الاتجاه — فارغ = تعطيل السحب)"
        placeholder="https://cloud.example.com/pull"
        {...field('pull_url')}
      />
      {last_pull_at && <p className="tv-hint">آخر سحب: {ltr(formatDateTime(last_pull_at))}</p>}
      {last_pull_error && <p className="text-bad wrap-anywhere">خطأ السحب: {ltr(last_pull_error)}</p>}
      <dl className="grid grid-cols-3 gap-2">
        <Figure label="الحالة" value={enabled ? 'مُفعّلة' : 'متوقّفة'} look={enabled ? 'text-ok' : ''} />
        <Figure
          label="بانتظار الرفع"
          value={ltr(stored.unsynced)}
          look={stored.unsynced > 0 ? 'text-warn' : ''}
        />
        <Figure label="آخر مزامنة" value={ltr(formatDateTime(stored.last_sync_at))} look="" />
      </dl>
      {stored.last_error && (
        <Note tone="bad" className="wrap-anywhere">
          آخر خطأ: {ltr(stored.last_error)}
        </Note>
      )}
      <div className="flex flex-wrap gap-2">
        <Button type="submit" icon={Save} busy={saving.busy}>
          {saving.busy ? 'جارٍ الحفظ…' : 'حفظ المزامنة'}
        </Button>
        <Button icon={RefreshCw} busy={syncing.busy} onClick={sync}>
          {syncing.busy ? 'جارٍ الرفع…' : 'مزامنة الآن'}
        </Button>
      </div>
      <div role="status">{outcome && <Outcome {...outcome} />}</div>
    </Form>
  );
}

function Figure({ label, value, look }: { label: string; value: string; look: string }) {
  return (
    <div className="rounded-md border border-line p-3">
      <dt className="text-sm text-ink-3">{label}</dt>
      <dd className={`font-bold ${look}`}>{value}</dd>
    </div>
  );
}
