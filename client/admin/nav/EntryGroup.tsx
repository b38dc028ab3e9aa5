import { useLocation } from 'react-router';
import { type AdminNavEntry, isAt } from '../entries';
import type { NavGroup } from '../groups';
import { NavEntry, NavSection } from './parts';

/** A group with its entries; without any it is left out. */
export function EntryGroup({ group, entries }: { group: NavGroup; entries: AdminNavEntry[] }) {
  const { pathname } = useLocation();
  if (entries.length === 0) return null;
  return (
    <NavSection group={group} current={entries.some(({ path }) => isAt(pathname, path))}>
      {entries.map(({ name, path }) => (
        <NavEntry key={path} name={name} path={path} />
      ))}
    </NavSection>
  );
}
