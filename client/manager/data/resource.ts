import { api, type Reply } from '../../app/api';
import { createStore } from '../../app/store';

/** A phone that has lost its signal often hears nothing at all; this ends before the next poll would. */
export const ANSWER_WITHIN = 25_000;

/** Asks the server itself, past the browser's cache. The path may leave out its `/api`. */
export const managerGet = <T>(
  path: string,
  within = ANSWER_WITHIN,
  signal?: AbortSignal,
): Promise<Reply<T>> =>
  api.get<T>(path.startsWith('/api') ? path : `/api${path}`, {
    signal,
    fresh: true,
    within,
    headers: { Accept: 'application/json' },
  });

export type ResourceState<T> = {
  /** What was asked for. Another path is another matter, such as another month: it begins without an answer. */
  path: string;
  /** The last good answer. */
  data: T | null;
  /** When it came, by this phone's clock. */
  at: number | null;
  loading: boolean;
  /** The last failure, until the next good answer. */
  error: string | null;
};

export const unanswered = (path: string) => ({ path, data: null, at: null, loading: true, error: null });

/** One request at a time: a new one ends the one before, whose answer is dropped. */
export function createResource<T>(within?: number) {
  const state = createStore<ResourceState<T>>(unanswered(''));
  let latest: AbortController | undefined;
  const stop = () => latest?.abort();

  async function ask(path: string, onSessionExpired: () => void): Promise<void> {
    stop();
    latest = new AbortController();
    const { signal } = latest;
    state.set(state.get().path === path ? { ...state.get(), loading: true } : unanswered(path));
    const reply = await managerGet<T>(path, within, signal);
    if (signal.aborted) return;
    if (reply.ok)
      return state.set({ path, data: reply.data ?? null, at: Date.now(), loading: false, error: null });
    if (reply.status === 401) return onSessionExpired();
    state.set({ ...state.get(), loading: false, error: reply.error });
  }

  return { state, ask, stop };
}

/** Asks now and then every so often, but not from a pocket. Gives the function that ends it. */
export function pollWhileVisible(ask: () => void, stop: () => void, every: number): () => void {
  let timer: ReturnType<typeof setInterval> | undefined;
  function rest() {
    clearInterval(timer);
    stop();
  }
  function start() {
    ask();
    if (!document.hidden) timer = setInterval(ask, every);
  }
  function follow() {
    rest();
    if (!document.hidden) start();
  }
  start();
  document.addEventListener('visibilitychange', follow);
  return () => {
    document.removeEventListener('visibilitychange', follow);
    rest();
  };
}
