import { useEffect } from 'react';
import { api } from '../api';
import { createLoadedStore, useStore } from '../store';
import { useTablet } from '../tablet';
import { isPublicWebHost, isWebEdition } from '../webSession';

/** Whether the shop has a manager PIN. Until it has one, no PIN opens anything. */
const pinIsSet = createLoadedStore<boolean>(async () => {
  const reply = await api.get<{ set?: boolean }>('/api/license/pin-status', { within: 10_000 });
  return reply.ok ? reply.data.set !== false : undefined;
});
const never = { get: () => ({ value: true, failed: false }), subscribe: () => () => undefined };
const alwaysSet = { ...never, get: () => PIN_IS_SET };
const PIN_IS_SET = { value: true, failed: false };

export const managerPinWasSet = (): void => pinIsSet.change(() => true);

export type FirstStart =
  /** The shop's server has not answered yet. */
  | 'unknown'
  /** At the counter machine, where the owner chooses the first PIN. */
  | 'here'
  /** A device of the network: the counter machine comes first. */
  | 'elsewhere'
  | 'over';
