import type { BusinessSettings } from '../../shared/businessSettings';
import { api } from '../app/api';
import { createLoadedStore, useStore } from '../app/store';

/** The shop's settings as the till reads them: an older server may lack some. */
export type TillSettings = Partial<BusinessSettings>;

/**
 * Read once for the whole till, and again with everything that other devices change. A read that fails leaves the
 * last one in force.
 */
export const tillSettings = createLoadedStore<TillSettings>(async () => {
  const reply = await api.get<TillSettings | null>('/api/business-settings', { within: 10_000 });
  return reply.ok && reply.data ? reply.data : undefined;
});

/** Missing until the first answer. */
export const useTillSettings = (): TillSettings | undefined => useStore(tillSettings).value;

/** Whether orders to go stay open until they are handed over and paid. */
export const useOpenTypes = (): boolean => Boolean(useTillSettings()?.takeaway_delivery_open ?? 1);
