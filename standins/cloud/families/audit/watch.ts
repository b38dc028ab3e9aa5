import type { Request } from 'express';
import type { Fields } from '../sync/copy';
import type { Entry } from './log';

/** `id` is the first `:id` of the route. */
type Asked = { req: Request; id: string; body: Fields };

type Told = Entry | Entry[] | false | undefined;

/**
 * Runs before the route, to read what is about to change. The function it gives runs once the route has succeeded,
 * and tells nothing when nothing changed.
 */
export type Watch = (asked: Asked) => Promise<(reply: Fields) => Told | Promise<Told>>;
