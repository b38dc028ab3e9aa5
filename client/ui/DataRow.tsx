import type { KeyboardEvent, MouseEvent } from 'react';
import { Checkbox } from './Checkbox';
import { type Column, cellClass, type DataTableProps } from './DataTable';
import { Fig } from './Figures';

type Props<Row> = DataTableProps<Row> & {
  row: Row;
  position: number;
  widths: Record<string, number>;
  span: number;
  /** Only a part of the rows is drawn, so each says which one it is. */
  numbered: boolean;
};

export function TableRow<Row>(props: Props<Row>) {
  const { row, columns, onRowClick, actions, selected, onSelect, renderExpansion, rowLabel, position } =
    props;
  const key = props.rowKey(row);
  const ticked = selected?.has(key) ?? false;
  const expanded = renderExpansion !== undefined && props.expandedKey === key;

  function tick() {
    const next = new Set(selected);
    if (!next.delete(key)) next.add(key);
    onSelect?.(next);
  }

  return (
    <>
      <tr
        data-state={ticked ? 'selected' : undefined}
        aria-rowindex={props.numbered ? position + 2 : undefined}
        {...(onRowClick && {
          className: 'tv-row-button',
          tabIndex: 0,
          'aria-label': rowLabel?.(row),
          'aria-expanded': renderExpansion && expanded,
          onClick: (event: MouseEvent) => !ownsTheClick(event) && onRowClick(row),
          onKeyDown: (event: KeyboardEvent) => {
            if (event.target !== event.currentTarget || (event.key !== 'Enter' && event.key !== ' ')) return;
            event.preventDefault();
            onRowClick(row);
          },
        })}
      >
        {selected && (
          <td>
            <Checkbox hideLabel label={rowLabel?.(row) ?? key} checked={ticked} onChange={tick} />
          </td>
        )}
        {columns.map(column => (
          <td key={column.key} className={cellClass(column)}>
            <Cell column={column} row={row} position={position} width={props.widths[column.key]} />
          </td>
        ))}
        {actions && (
          <td>
            <div className="tv-actions">{actions(row)}</div>
          </td>
        )}
      </tr>
      {expanded && (
        <tr className="tv-expansion">
          <td colSpan={props.span}>{renderExpansion(row)}</td>
        </tr>
      )}
    </>
  );
}

type CellProps<Row> = { column: Column<Row>; row: Row; position: number; width?: number };

function Cell<Row>({ column, row, position, width }: CellProps<Row>) {
  if (!column.figure) return column.cell?.(row, position);
  return (
    <>
      <Fig width={width}>{column.figure(row)}</Fig>
      {column.unit && <span className="tv-unit"> {column.unit}</span>}
    </>
  );
}

/** A button, link or box inside the row answers for itself, and marking text is no click. */
function ownsTheClick(event: MouseEvent): boolean {
  const control =
    event.target instanceof Element && event.target.closest('button, a, input, label, select, textarea');
  return Boolean(control) || Boolean(getSelection()?.toString());
}
