import { type SettingsColumn, settingsColumns } from '../../settings/columns';
import { type Table, table } from './table';

const literal = (value: string | number) => (typeof value === 'number' ? String(value) : `'${value}'`);

const definition = ({ name, type, default: preset }: SettingsColumn) =>
  preset === null ? `${name} ${type}` : `${name} ${type} NOT NULL DEFAULT ${literal(preset)}`;

export const settingsTables: Table[] = [
  table(
    'business_settings',
    ['id INTEGER PRIMARY KEY CHECK (id = 1)', ...settingsColumns.map(definition)].join('\n'),
  ),
];
