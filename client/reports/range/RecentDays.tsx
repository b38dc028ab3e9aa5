import { useLang } from '../../i18n/language';
import { PeriodBar, PeriodChoice } from '../../ui/Period';

type Props = { days: number; setDays: (days: number) => void /** The numbers alone. */; bare?: boolean };

/** For the pages that keep a window of their own. */
export function RecentDays({ days, setDays, bare }: Props) {
  const { t } = useLang();
  const labels = { 7: t('Last 7 days'), 30: t('Last 30 days'), 90: t('Last 90 days') };
  return (
    <PeriodBar>
      <PeriodChoice
        value={String(days)}
        onChange={value => setDays(Number(value))}
        choices={Object.entries(labels).map(([value, label]) => ({ value, label: bare ? value : label }))}
      />
    </PeriodBar>
  );
}
