import { Fragment } from 'react';
import { hasPage } from '../../app/pages/addresses';
import { type Visit, warehouseRows } from '../guards';
import { NavEntry } from './parts';

export function ThinNav({ visit }: { visit: Visit }) {
  return visit.visible.map(entry => <NavEntry key={entry.path} {...entry} />);
}

export function WarehouseNav({ visit: { visible, rights } }: { visit: Visit }) {
  const rows = warehouseRows(visible, rights).filter(({ path }) => hasPage(path));
  return rows.map(row => (
    <Fragment key={row.path}>
      {row.sep && <hr />}
      <NavEntry {...row} />
    </Fragment>
  ));
}
