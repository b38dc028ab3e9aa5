import { unitOptions } from '../../../shared/units';
import { api, type Reply } from '../../app/api';
import { notifier } from '../../app/NotifyProvider';
import { useLang } from '../../i18n/language';
import { FormDialog } from '../../office/FormDialog';
import { type LineColumn, LinesTable, newLineKey } from '../../office/LinesTable';
import { useDraft } from '../../office/useDraft';
import { useViewsSeveralBranches } from '../../office/web/useLocations';
import { Money } from '../../ui/Figures';
import { QuantityField } from '../../ui/NumberFields';
import { SelectField } from '../../ui/SelectField';
import { Note } from '../../ui/States';
import { SuggestField } from '../../ui/SuggestField';
import { TextField } from '../../ui/TextField';
import { readNumber } from '../../ui/typed';
import { typedAmount, unitChoices } from '../amounts';

type Props = { categories: string[]; onDone: () => unknown; onClose: () => void };

const newRow = (unit = unitOptions[0]) => ({
  key: newLineKey(),
  name: '',
  unit,
  category: '',
  min_level: '',
  par_level: '',
  opening_quantity: '',
  opening_cost: '',
});
type Row = ReturnType<typeof newRow>;

const FIGURES = ['min_level', 'par_level', 'opening_quantity', 'opening_cost'] as const;
const namedOf = (rows: Row[]) => rows.filter(row => row.name.trim() !== '');

/** One after another. An item that exists stays untouched, so sending the same rows again adds nothing twice. */
async function declareItems(rows: Row[]): Promise<Reply<{ added: number; existed: number }>> {
  const counts = { added: 0, existed: 0 };
  let failure: Reply<never> | undefined;
  for (const row of rows) {
    const figures = Object.fromEntries(FIGURES.map(name => [name, readNumber(row[name]) ?? undefined]));
    const item = { name: row.name.trim(), unit: row.unit, category: row.category.trim(), ...figures };
    const reply = await api.post<{ created: boolean }>('/api/inventory', item, { as: 'staff' });
    if (reply.ok) counts[reply.data.created ? 'added' : 'existed']++;
    else failure ??= { ...reply, error: `${row.name}: ${reply.error}` };
  }
  return failure ?? { ok: true, status: 200, data: counts };
}

export function NewStockItemsDialog({ categories, onDone, onClose }: Props) {
  const { t } = useLang();
  const severalBranches = useViewsSeveralBranches();
  const draft = useDraft(() => ({ rows: [newRow()] }), {
    problem: ({ rows }) => namedOf(rows).length === 0 && t('Enter at least one item name.'),
    send: ({ rows }) => declareItems(namedOf(rows)).finally(onDone),
    onSaved({ added: n, existed: m }) {
      notifier().notify(
        m > 0
          ? t('{n} items added · {m} already existed and were left untouched.', { n, m })
          : t('{n} items added.', { n }),
        'success',
      );
      onClose();
    },
  });
  const { rows } = draft.values;
  const named = namedOf(rows);
  const value = named.reduce(
    (sum, row) => sum + typedAmount(row.opening_quantity) * typedAmount(row.opening_cost),
    0,
  );

  const figure = (key: (typeof FIGURES)[number], header: string, placeholder: string): LineColumn<Row> => ({
    key,
    header,
    width: '7.5rem',
    cell: (row, change) => (
      <QuantityField
        hideLabel
        label={header}
        placeholder={placeholder}
        value={row[key]}
        onChange={text => change({ [key]: text })}
      />
    ),
  });
  const columns: LineColumn<Row>[] = [
    {
      key: 'name',
      header: t('Item Name'),
      cell: (row, change) => (
        <TextField
          hideLabel
          label={t('Item Name')}
          placeholder={t('e.g. Potatoes')}
          value={row.name}
          onChange={name => change({ name })}
        />
      ),
    },
    {
      key: 'unit',
      header: t('Base unit'),
      width: '7rem',
      cell: (row, change) => (
        <SelectField
          hideLabel
          label={t('Base unit')}
          options={unitChoices()}
          value={row.unit}
          onChange={unit => change({ unit })}
        />
      ),
    },
    {
      key: 'category',
      header: t('Category'),
      width: '10rem',
      cell: (row, change) => (
        <SuggestField
          hideLabel
          label={t('Category')}
          suggestions={categories}
          value={row.category}
          onChange={category => change({ category })}
        />
      ),
    },
    figure('min_level', t('Reorder point (min)'), '0'),
    figure('par_level', t('Target level (par)'), '0'),
    figure('opening_quantity', t('Opening qty'), t('optional')),
    figure('opening_cost', t('Cost / unit'), t('optional')),
  ];

  return (
    <FormDialog
      size="wide"
      className="w-[min(72rem,calc(100%-2rem))]"
      title={t('New stock items')}
      description={t(
        'Define your materials first — quantities are optional. Anything you enter here is recorded as an OPENING BALANCE: the stock and its value appear, and no expense is created.',
      )}
      draft={draft}
      saveLabel={t('Save items')}
      blocked={severalBranches}
      onClose={onClose}
    >
      {severalBranches && (
        <Note tone="warn">
          {t(
            'You are viewing all locations. Pick a location from the switcher first — opening balances are recorded in a specific location.',
          )}
        </Note>
      )}
      <LinesTable
        lines={rows}
        onChange={rows => draft.set({ rows })}
        columns={columns}
        newLine={() => newRow(rows.at(-1)?.unit)}
        addLabel={t('Add row')}
        fewest={1}
      />
      <p className="flex flex-wrap gap-x-6">
        <span>{t('{n} items', { n: named.length })}</span>
        {value > 0 && (
          <span>
            {t('Opening stock value')}: <Money value={value} className="tv-strong" />
          </span>
        )}
      </p>
    </FormDialog>
  );
}
