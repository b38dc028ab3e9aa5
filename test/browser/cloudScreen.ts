import type { BrowserContextOptions } from 'playwright-core';
import type { SignedIn } from '../cloudShop';
import { ENGLISH } from './office';
import { openScreen } from './screen';

/** A browser that has this caller's cookie already: `openScreen(cloud, path, { context: signedInAs(shop) })`. */
export function signedInAs({ cookie }: SignedIn): BrowserContextOptions {
  const [name, value] = cookie.split('=') as [string, string];
  const kept = { path: '/', expires: -1, httpOnly: true, secure: false, sameSite: 'Lax' as const };
  return { storageState: { cookies: [{ name, value, domain: '127.0.0.1', ...kept }], origins: [] } };
}

/** A page of the cloud as this caller sees it, in English. */
export const openAs = (cloud: { port: number }, caller: SignedIn, path: string) =>
  openScreen(cloud, path, { ...ENGLISH, context: signedInAs(caller) });
