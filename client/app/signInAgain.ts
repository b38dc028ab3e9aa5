import { type Reply, setSignInWait, watchReplies } from './api';
import { createStore } from './store';

/** Whether the web account's sign-in has ended under the open page, which waits until it signs in again. */
export const signInEnded = createStore(false);

/** For a page that somebody has signed in to. Answers how to call it off. */
export function watchSignIn(): () => void {
  const stop = watchReplies((path, reply) => {
    if (saysSignedOut(path, reply)) signInEnded.set(true);
  });
  setSignInWait((path, reply) => (saysSignedOut(path, reply) ? signedInAgain() : undefined));
  return () => {
    stop();
    setSignInWait(undefined);
  };
}

const signedInAgain = () => new Promise<void>(resolve => onSignedInAgain(resolve));

export const onSignedInAgain = (listener: () => void): (() => void) =>
  signInEnded.subscribe(() => signInEnded.get() || listener());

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
