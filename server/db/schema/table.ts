/**
 * A table as the shop's file should have it. The same description creates it in a new file, adds what an
 * older file lacks, and yields the row types and the PostgreSQL schema.
 */
export type Table = {
  name: string;
  columns: Column[];
  /** Table-level constraints, such as a primary key over two columns. */
  constraints: string[];
  indexes: Index[];
};

export type Column = { name: string; definition: string };
type Index = { name: string; sql: string };

/**
 * `definition` holds one column or constraint a line, as SQL has them; text behind `--` is for people.
 * A column that is added later must be one that SQLite can add to rows that exist: nullable or with a
 * constant default, no key, not unique.
 */
export function table(name: string, definition: string, indexes: ((table: string) => Index)[] = []): Table {
  const parts = definition
    .split('\n')
    .map(line => line.replace(/--.*$/, '').trim().replace(/,$/, ''))
    .filter(line => line !== '');
  const isConstraint = (part: string) => /^(PRIMARY KEY|UNIQUE|CHECK)\b/i.test(part);
  return {
    name,
    columns: parts
      .filter(part => !isConstraint(part))
      .map(part => ({ name: part.split(/\s/, 1)[0]!.replaceAll('"', ''), definition: part })),
    constraints: parts.filter(isConstraint),
    indexes: indexes.map(index => index(name)),
  };
}

/** `columns` as SQL lists them; `where` makes the index partial. */
export const index = (name: string, columns: string, where?: string) =>
  anIndex('INDEX', name, columns, where);

export const uniqueIndex = (name: string, columns: string, where?: string) =>
  anIndex('UNIQUE INDEX', name, columns, where);

function anIndex(kind: string, name: string, columns: string, where?: string) {
  return (table: string): Index => ({
    name,
    sql: `CREATE ${kind} IF NOT EXISTS ${name} ON ${table} (${columns})${where ? ` WHERE ${where}` : ''}`,
  });
}

export function createTableSql({ name, columns, constraints }: Table): string {
  const parts = [...columns.map(column => column.definition), ...constraints];
  return `CREATE TABLE IF NOT EXISTS ${name} (\n  ${parts.join(',\n  ')}\n)`;
}
