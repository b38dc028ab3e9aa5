import type { Response } from 'express';
import { parseJsonObject } from '../../../shared/json';

/** Holds a successful answer back until `work` is done: once it has left, the request has no connection. */
export function beforeAnswering(
  res: Response<never>,
  work: (reply: Record<string, unknown>) => Promise<unknown>,
): void {
  const end = res.end.bind(res);
  res.end = ((body?: string | Buffer) => {
    res.end = end;
    if (res.statusCode >= 300) return end(body);
    work(parseJsonObject(String(body ?? ''))).then(() => end(body), res.req.next);
    return res;
  }) as Response<never>['end'];
}
