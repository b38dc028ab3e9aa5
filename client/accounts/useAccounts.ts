import { type Load, useLoad } from '../app/reading/useLoad';
import { useFilters, withQuery } from '../office/useFilters';

export type Accounts<Account> = Load<Account[]> & {
  kind: 'customer' | 'supplier';
  search: string;
  onSearch: (search: string) => void;
};

/** The accounts that match the search in the address, the disabled ones too. */
export function useAccounts<Account>(kind: Accounts<Account>['kind']): Accounts<Account> {
  const [{ search }, setFilters] = useFilters({ search: '' });
  const list = useLoad<Account[]>(withQuery(`/api/${kind}s`, { search, all: 1 }), {
    as: 'staff',
    keep: true,
  });
  return { ...list, kind, search, onSearch: search => setFilters({ search }) };
}
