import { Chart, Legend, type Series } from '../ui/charts/Chart';
import { HourHeatmap } from '../ui/charts/HourHeatmap';
import { Fig, Money, Num } from '../ui/Figures';
import { formatAmount, formatPercent } from '../ui/format';
import { Panel } from '../ui/Page';
import { DiffValue, ShareBar, StatCard, Stats } from '../ui/Stats';
import { Row, useSay } from './samples';

const DAYS = Array.from({ length: 30 }, (_, index) => ({
  day: new Date(Date.UTC(2026, 1, 11 + index)).toISOString().slice(0, 10),
  profit: 320 + ((index * 61) % 210),
  margin: 62 + ((index * 7) % 9),
  abdoun: 400 + ((index * 31) % 120),
  irbid: 250 + ((index * 17) % 90),
}));

const PAID = [
  { en: 'Cash', ar: 'نقداً', value: 9842.5 },
  { en: 'Card', ar: 'بطاقة', value: 7316.25 },
  { en: 'Wallet', ar: 'محفظة', value: 954.75 },
] as const;

export function ReportSamples() {
  const say = useSay();
  const profit = [
    { key: 'profit', label: say('Gross profit', 'مجمل الربح'), color: 'var(--gain)' },
    { key: 'margin', label: say('Margin', 'الهامش'), percent: true, color: 'var(--rate)' },
  ];
  const branches: Series[] = [
    { key: 'abdoun', label: say('Abdoun', 'عبدون'), kind: 'line' },
    { key: 'irbid', label: say('Irbid', 'إربد'), kind: 'line' },
  ];
  return (
    <>
      <Panel title={say('Reports', 'التقارير')}>
        <Stats columns={4}>
          <StatCard
            label={say('Net sales', 'صافي المبيعات')}
            growth={6.4}
            value={<Money value={18800.015} />}
            hint={say('Excluding tax', 'دون الضريبة')}
          />
          <StatCard label={say('Waste', 'الهدر')} growth={12.1} invert value={<Money value={149.798} />} />
          <StatCard label={say('Margin', 'الهامش')} growth={null} value={<Num>{formatPercent(65.4)}</Num>} />
          <StatCard label={say('Invoices', 'الفواتير')} value={<Num>3,983</Num>} />
        </Stats>
        <Row>
          <DiffValue value={0} format={formatAmount} exactLabel={say('Exact', 'مطابق')} />
          <DiffValue value={1.25} format={formatAmount} />
          <DiffValue value={-3.5} format={formatAmount} />
          <DiffValue value={null} format={formatAmount} />
        </Row>
      </Panel>
      <div className="tv-cols">
        <Panel title={say('By payment', 'حسب الدفع')}>
          <ul className="tv-list tv-list-shares">
            {PAID.map(({ en, ar, value }) => (
              <li key={en}>
                <span>
                  <span>{say(en, ar)}</span>
                  <Fig width={9}>{formatAmount(value)}</Fig>
                </span>
                <ShareBar value={value} max={PAID[0].value} />
              </li>
            ))}
          </ul>
        </Panel>
        <Panel title={say('Gross profit by day', 'مجمل الربح لكل يوم')} extra={<Legend series={profit} />}>
          <Chart
            label={say('Gross profit and margin per day', 'مجمل الربح والهامش لكل يوم')}
            rows={DAYS}
            x="day"
            shortX={day => day.slice(5)}
            format={formatAmount}
            series={profit}
          />
        </Panel>
      </div>
      <Panel title={say('Sales of the branches', 'مبيعات الفروع')} extra={<Legend series={branches} />}>
        <Chart
          label={say('Sales of two branches', 'مبيعات فرعين')}
          rows={DAYS}
          x="day"
          height={220}
          series={branches}
        />
      </Panel>
      <Panel title={say('Busy hours', 'ساعات الذروة')}>
        <HourHeatmap
          matrix={[0, 1, 2].map(day =>
            Array.from({ length: 24 }, (_, hour) => ({ value: hour > 6 ? (hour * (day + 3)) % 17 : 0 })),
          )}
          rowLabels={[say('Sat', 'السبت'), say('Sun', 'الأحد'), say('Mon', 'الاثنين')]}
          cellTitle={(_, hour) => `${hour}:00`}
          emptyLabel="—"
        />
      </Panel>
    </>
  );
}
