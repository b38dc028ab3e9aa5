import { useCallback, useEffect, useState } from 'react';
import { type Reply, watchReplies } from './api';
import { isOnlineTill } from './onlineTill';
import { probeWebSession, resetWebSessionProbe, type WebSessionState } from './webSession';

/** Whether the cloud serves this page and who is signed in there; missing until the first answer. */
export function useWebSession() {
  const [session, setSession] = useState<WebSessionState>();

  const probeAgain = useCallback(() => {
    resetWebSessionProbe();
    probeWebSession().then(setSession);
  }, []);

  useEffect(() => {
    probeWebSession().then(setSession);
  }, []);

  const signedIn = session?.isWeb === true && session.authed && !isOnlineTill();
  useEffect(() => {
    if (!signedIn) return;
    return onSignedOut(() => {
      resetWebSessionProbe();
      setSession({ isWeb: true, authed: false, expired: true });
    });
  }, [signedIn]);

  return { session, probeAgain };
}

function onSignedOut(listener: () => void): () => void {
  return watchReplies((path, reply) => {
    if (saysSignedOut(path, reply)) listener();
  });
}

/** These answer 401 for reasons of their own. */
const WEB_AUTH_ENDPOINTS = [
  '/api/web/session',
  '/api/web/login',
  '/api/web/logout',
  '/api/web/signup',
  '/api/web/forgot',
  '/api/web/reset',
  '/api/web/password',
  '/api/web/till',
  '/api/cashiers/login',
];

export function saysSignedOut(path: string, reply: Reply): boolean {
  if (reply.ok || reply.status !== 401 || reply.data.error !== 'Not authenticated.') return false;
  return path.includes('/api/') && !WEB_AUTH_ENDPOINTS.some(endpoint => path.includes(endpoint));
}
