import type { Request } from 'express';
import type { Fields } from '../sync/copy';
import type { Entry } from './log';

/** `id` is the first `:id` of the route. */
export type Asked = { req: Request; id: string; body: Fields };

type Told = Entry | Entry[] | false | undefined;

/**
 * Runs before the route, to read what is about to change. The function it gives runs once the route has succeeded,
 * and tells nothing when nothing changed.
 */
export type Watch = (asked: Asked) => Promise<(reply: Fields) => Told | Promise<Told>>;

/** Reads the same before and after the route, for `tell` to compare. */
export const comparing =
  <State>(
    read: (asked: Asked) => Promise<State>,
    tell: (old: State, now: State, asked: Asked, reply: Fields) => Told,
  ): Watch =>
  async asked => {
    const old = await read(asked);
    return async reply => tell(old, await read(asked), asked, reply);
  };
