import { LOG_STATUSES, type LogStatus } from '../../../shared/orders/log';
import { phrase, useLang } from '../../i18n/language';
import { Badge } from '../../ui/Badge';
import { type Choice, ChoiceButtons } from '../../ui/ChoiceButtons';
import { DateField } from '../../ui/DateField';
import { Toolbar } from '../../ui/Page';
import { SearchField } from '../../ui/SearchField';
import { SelectField } from '../../ui/SelectField';
import { TextField } from '../../ui/TextField';
import { type HistoryFilters, hoursOf, type Period, pathOfDay } from './filters';

const STATUS_LABELS: Record<LogStatus, string> = {
  all: phrase('All statuses'),
  open: phrase('Open only'),
  unpaid: phrase('Not collected yet'),
  live: phrase('Without cancelled'),
  cancelled: phrase('Cancelled orders'),
  returned: phrase('With a refund'),
};

type Props = {
  filters: HistoryFilters;
  onChange: (change: Partial<HistoryFilters>) => void;
  readOnly: boolean;
};

export function FilterBar({ filters, onChange, readOnly }: Props) {
  const { t } = useLang();
  const field = <Name extends keyof HistoryFilters>(name: Name) => ({
    value: filters[name],
    onChange: (value: string) => onChange({ [name]: value }),
  });
  const days: Choice<Period>[] = readOnly
    ? [{ value: 'today', label: t('Business day') }]
    : [
        { value: 'today', label: t('Today') },
        { value: 'yesterday', label: t('Yesterday') },
        { value: 'all', label: t('All Time') },
        { value: 'custom', label: t('Custom Date') },
      ];
  return (
    <>
      <Toolbar>
        <ChoiceButtons
          look="bar"
          label={t('Period')}
          choices={[...days, { value: 'hours', label: t('By Hour') }]}
          {...field('period')}
        />
        <SelectField
          hideLabel
          label={t('Status')}
          className="w-48"
          options={LOG_STATUSES.map(value => ({ value, label: t(STATUS_LABELS[value]) }))}
          {...field('status')}
        />
        {filters.period === 'custom' && (
          <DateField hideLabel label={t('Date')} className="w-44" {...field('date')} />
        )}
        <SearchField
          className="ms-auto"
          value={filters.search}
          wait={pathOfDay(filters, readOnly) === null ? 500 : 0}
          onSearch={search => onChange({ search })}
          placeholder={t('Search by ID, item, cashier…')}
        />
      </Toolbar>
      {filters.period === 'hours' && (
        <Toolbar className="items-end">
          {!readOnly && <DateField label={t('Date')} className="w-44" {...field('hoursDay')} />}
          <TextField label={t('From hour')} className="w-40" input={{ type: 'time' }} {...field('from')} />
          <TextField label={t('To hour')} className="w-40" input={{ type: 'time' }} {...field('to')} />
          {hoursOf(filters).endsNextDay && <Badge tone="info">{t('Ends next day')}</Badge>}
        </Toolbar>
      )}
    </>
  );
}
