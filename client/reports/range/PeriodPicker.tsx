import { useLang } from '../../i18n/language';
import { Chip } from '../../ui/Chip';
import { ChoiceButtons } from '../../ui/ChoiceButtons';
import { DateField } from '../../ui/DateField';
import { formatYmd } from '../../ui/format';
import { REPORT_PRESETS } from './reportRange';
import type { ReportRange } from './useReportRange';

export function PeriodPicker({ range }: { range: ReportRange }) {
  const { t } = useLang();
  const [from, to] = [formatYmd(range.from), formatYmd(range.to)];
  return (
    <>
      <ChoiceButtons<string>
        look="bar"
        label={t('Period')}
        value={range.preset}
        onChange={range.setPreset}
        choices={REPORT_PRESETS.map(({ id, label }) => ({ value: id, label: t(label) }))}
      />
      {range.preset === 'custom' && (
        <div className="flex items-center gap-2">
          <DateField
            hideLabel
            className="w-40"
            label={t('From')}
            value={from}
            max={to}
            onChange={day => day && range.setCustom(day, to)}
          />
          —
          <DateField
            hideLabel
            className="w-40"
            label={t('To')}
            value={to}
            min={from}
            onChange={day => day && range.setCustom(from, day)}
          />
        </div>
      )}
      <Chip on={range.compare} onChange={range.setCompare} tip={t('Compare with the previous equal period')}>
        {t('Compare')}
      </Chip>
    </>
  );
}
