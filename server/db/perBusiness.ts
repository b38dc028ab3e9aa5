import { AsyncLocalStorage } from 'node:async_hooks';

const business = new AsyncLocalStorage<string>();

/** Everything that `work` does is done for this business. Only the hosted server has more than one. */
export const asBusiness = <T>(id: string, work: () => T): T => business.run(id, work);

/**
 * For what the server keeps in memory: each business gets its own, made at first need. A machine in a shop has
 * one, so there this is a plain variable.
 */
export function perBusiness<State>(make: () => State): () => State {
  const states = new Map<string, State>();
  return () => {
    const id = business.getStore() ?? '';
    if (!states.has(id)) states.set(id, make());
    return states.get(id)!;
  };
}
