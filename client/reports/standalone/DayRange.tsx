import { useState } from 'react';
import { useNow } from '../../app/useEvery';
import { phrase, useLang } from '../../i18n/language';
import { ChoiceButtons } from '../../ui/ChoiceButtons';
import { DateField } from '../../ui/DateField';
import { formatYmd } from '../../ui/format';

const PRESETS = {
  today: phrase('Today'),
  week: phrase('This Week'),
  month: phrase('This Month'),
  custom: phrase('Custom'),
};
type Preset = keyof typeof PRESETS;

/** The presets that a page offers, each with how many days before today it starts there. */
type DaysBack = Partial<Record<Preset, number>>;

/** Local calendar days, both included. */
export type Days = { preset: Preset; start: string; end: string };

export function daysOf(preset: Preset, back: DaysBack, now = new Date()): Days {
  const start = new Date(now.getFullYear(), now.getMonth(), now.getDate() - (back[preset] ?? 0));
  return { preset, start: formatYmd(start), end: formatYmd(now) };
}

export function useDayRange(first: Preset, back: DaysBack) {
  const [chosen, setDays] = useState(() => daysOf(first, back));
  // A page that stays open past midnight moves on with its preset.
  const now = new Date(useNow(30_000));
  const days = chosen.preset === 'custom' ? chosen : daysOf(chosen.preset, back, now);
  return { ...days, back, setDays };
}

type Props = { range: ReturnType<typeof useDayRange> };

export function DayRange({ range: { back, setDays, ...days } }: Props) {
  const { t } = useLang();
  const offered = [...Object.keys(back), 'custom'] as Preset[];
  const field = (end: 'start' | 'end', label: string) => (
    <DateField
      hideLabel
      className="w-40"
      label={label}
      disabled={days.preset !== 'custom'}
      value={days[end]}
      onChange={day => setDays({ ...days, [end]: day })}
    />
  );
  return (
    <>
      <ChoiceButtons
        look="bar"
        label={t('Period')}
        value={days.preset}
        onChange={preset => setDays(preset === 'custom' ? { ...days, preset } : daysOf(preset, back))}
        choices={offered.map(value => ({ value, label: t(PRESETS[value]) }))}
      />
      <div className="flex items-center gap-2">
        {field('start', t('From'))}–{field('end', t('To'))}
      </div>
    </>
  );
}
