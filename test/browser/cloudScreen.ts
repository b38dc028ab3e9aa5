import type { SignedIn } from '../cloudShop';
import { ENGLISH } from './office';
import { openScreen } from './screen';

/** A page of the cloud as this caller sees it, in English. */
export const openAs = (cloud: { port: number }, caller: SignedIn, path: string) =>
  openScreen(cloud, path, { ...ENGLISH, as: caller });
