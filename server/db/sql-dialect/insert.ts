import { matchingParen, splitTopLevelCommas } from './spans';

type Insert = {
  table: string;
  columns: string[];
  /** What the first row gives each column, as it is written between `start` and `end`. */
  values: string[];
  start: number;
  end: number;
};

/**
 * The columns of an insert beside their values. `head` finds its start, up to the parenthesis before the
 * columns, with the table as its group. Nothing for a shape in which the two cannot be told apart.
 */
export function readInsert(sql: string, head: RegExp): Insert | null {
  const found = head.exec(sql);
  if (!found) return null;
  const columnsStart = found.index + found[0].length;
  const columnsEnd = matchingParen(sql, columnsStart - 1);
  if (columnsEnd < 0) return null;

  const tuple = /\bVALUES\s*\(/gi;
  tuple.lastIndex = columnsEnd;
  if (!tuple.test(sql)) return null;
  const start = tuple.lastIndex;
  const end = matchingParen(sql, start - 1);
  if (end < 0) return null;

  const columns = splitTopLevelCommas(sql.slice(columnsStart, columnsEnd)).map(plainName);
  const values = splitTopLevelCommas(sql.slice(start, end));
  return columns.length === values.length ? { table: found[1]!, columns, values, start, end } : null;
}

const plainName = (column: string) => column.trim().replace(/^"|"$/g, '').toLowerCase();
