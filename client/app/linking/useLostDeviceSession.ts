import { useEffect } from 'react';
import { startConnectivityMonitor } from '../connection/connectivity';
import { isOnlineTill } from '../device/onlineTill';
import { useStore } from '../store';
import { lostSession, recheckDeviceSession, type SessionFault } from './deviceSession';

/** Watches over an online till's link to its business; gives why it was withdrawn while the page was open. */
export function useLostDeviceSession(): SessionFault | null {
  useEffect(() => {
    if (isOnlineTill()) return startConnectivityMonitor({ onUnauthorized: recheckDeviceSession });
  }, []);
  return useStore(lostSession);
}
