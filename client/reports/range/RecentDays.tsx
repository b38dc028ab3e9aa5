import { useState } from 'react';
import { useLang } from '../../i18n/language';
import { ChoiceButtons } from '../../ui/ChoiceButtons';
import { DAY, windowQuery } from './reportRange';

/** The last so many times 24 hours, for the pages that keep a window of their own. */
export function useRecentDays(initial = 30) {
  const [{ days, to }, setWindow] = useState({ days: initial, to: new Date() });
  const from = new Date(+to - days * DAY);
  const setDays = (days: number) => setWindow({ days, to: new Date() });
  return { days, from, to, qs: windowQuery({ from, to }), setDays, renew: () => setDays(days) };
}

type Props = { days: number; setDays: (days: number) => void /** The numbers alone. */; bare?: boolean };

export function RecentDays({ days, setDays, bare }: Props) {
  const { t } = useLang();
  const labels = { 7: t('Last 7 days'), 30: t('Last 30 days'), 90: t('Last 90 days') };
  return (
    <ChoiceButtons
      look="bar"
      label={t('Period')}
      value={String(days)}
      onChange={value => setDays(Number(value))}
      choices={Object.entries(labels).map(([value, label]) => ({ value, label: bare ? value : label }))}
    />
  );
}
