import { useState } from 'react';
import { mayLeavePage } from '../../app/leaving/useUnsavedGuard';
import { notifier } from '../../app/notifier';
import { switchLocation } from './locations';

/** Goes to work in another location, or with the empty id in all of them. The page then loads anew. */
export function useLocationSwitch() {
  const [switching, setSwitching] = useState(false);

  async function ask(id: string): Promise<boolean> {
    setSwitching(true);
    const reply = await switchLocation(id);
    if (reply.ok) return true;
    notifier().notify(reply.error, 'error');
    setSwitching(false);
    return false;
  }

  /** `address`: where to go on there; without it, on this page. Gives whether it goes. */
  async function switchTo(id: string, address?: string): Promise<boolean> {
    if (!(await mayLeavePage(() => ask(id)))) return false;
    if (address) location.assign(address);
    else location.reload();
    return true;
  }

  return { switching, switchTo };
}
