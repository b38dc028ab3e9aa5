import { createContext, use } from 'react';
import type { ListedProduct } from '../../../shared/catalog/lists';
import { api } from '../../app/api';
import type { Load } from '../../app/useLoad';
import type { Action } from '../../office/useAction';
import { useAction } from '../../office/useAction';

type Write = Omit<Action<unknown>, 'send' | 'key'> & { body?: unknown; failure: string };

/** Sends one change and reads the groups again; gives whether it went through. */
export function useOptionWrites(reload: () => unknown) {
  const { run, isBusy } = useAction(reload);
  async function write(method: 'post' | 'put' | 'delete', path: string, { body, failure, ...action }: Write) {
    const send = () => api[method](`/api/${path}`, body, { as: 'staff', failure });
    return (await run({ ...action, key: `${method} ${path}`, send }))?.ok === true;
  }
  return { write, isBusy, reload };
}

/** What every part of the options page works with. A large catalog arrives after the groups are drawn. */
export const Editing = createContext<
  (ReturnType<typeof useOptionWrites> & { products: Load<ListedProduct[]> }) | null
>(null);

export const useEditing = () => use(Editing)!;

export function matching(products: ListedProduct[] | undefined, search: string): ListedProduct[] {
  const text = search.toLowerCase();
  return (products ?? []).filter(({ name }) => name.toLowerCase().includes(text));
}
