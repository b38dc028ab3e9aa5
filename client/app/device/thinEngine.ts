import type { SyncSettings } from '../../../shared/cloudSync';
import type { EnginePlatform } from '../../../shared/thinEngine';
import { api } from '../api';

let probe: Promise<boolean> | undefined;
let thin = false;

/** Whether the till runs on the slim backend, whose back office is in the cloud. Asked once per page. */
export function detectThinEngine(): Promise<boolean> {
  probe ??= api.get<Partial<EnginePlatform> | undefined>('/api/platform').then(reply => {
    thin = Boolean(reply.ok && reply.data?.thin);
    return thin;
  });
  return probe;
}

/** Known before any page shows. */
export const isThinEngine = (): boolean => thin;

/**
 * Whether the owner has linked this till to the account in the cloud. Without an answer it counts as linked:
 * a cashier cannot link it again.
 */
export async function isThinEngineLinked(): Promise<boolean> {
  const reply = await api.get<SyncSettings | undefined>('/api/sync-settings');
  return !reply.ok || Boolean(reply.data?.web_push_enabled);
}
