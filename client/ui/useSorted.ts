import { useMemo, useState } from 'react';

export type Sort = { key: string; dir: 'asc' | 'desc' };

export type Sortable<Row> = {
  key: string;
  /** The value to sort by; a column without it cannot be sorted. */
  sortBy?: (row: Row) => number | string;
};

const collator = new Intl.Collator('ar');

function compareValues(a: number | string, b: number | string): number {
  return typeof a === 'number' && typeof b === 'number' ? a - b : collator.compare(String(a), String(b));
}

export function sortRows<Row>(
  rows: readonly Row[],
  columns: readonly Sortable<Row>[],
  sort?: Sort,
): readonly Row[] {
  const sortBy = columns.find(column => column.key === sort?.key)?.sortBy;
  if (!sort || !sortBy) return rows;
  const turn = sort.dir === 'asc' ? 1 : -1;
  return rows
    .map(row => ({ row, value: sortBy(row) }))
    .sort((a, b) => turn * compareValues(a.value, b.value))
    .map(({ row }) => row);
}

/** The first press on a heading puts the largest on top, the next one turns the order round. */
export function nextSort(key: string, sort?: Sort): Sort {
  return { key, dir: sort?.key === key && sort.dir === 'desc' ? 'asc' : 'desc' };
}

export function useSorted<Row>(rows: readonly Row[], columns: readonly Sortable<Row>[], initial?: Sort) {
  const [sort, setSort] = useState(initial);
  // biome-ignore lint/correctness/useExhaustiveDependencies: columns are written anew with every render
  const sorted = useMemo(() => sortRows(rows, columns, sort), [rows, sort]);
  return { sorted, sort, setSort };
}
