import { createHash } from 'node:crypto';

/** What a caller may name a booking by, so that sending it again books nothing. */
export const CLIENT_REF_RE = /^[A-Za-z0-9_:.-]{6,96}$/;

export const digestOf = (text: string): string => createHash('sha1').update(text).digest('hex');

export const idFromClientRef = (prefix: string, ref: string): string => prefix + digestOf(ref).slice(0, 24);
