import { createHash } from 'node:crypto';

export const digestOf = (text: string): string => createHash('sha1').update(text).digest('hex');

export const idFromClientRef = (prefix: string, ref: string): string => prefix + digestOf(ref).slice(0, 24);
