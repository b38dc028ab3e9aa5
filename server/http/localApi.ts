import { randomUUID } from 'node:crypto';
import type { Request } from 'express';
import { parseJsonObject } from '../../shared/json';

/** Nobody outside this process knows it. */
const OWN_KEY = randomUUID();

/** Whether this server calls itself, for somebody whose request the cloud has accepted already. */
export const isOwnCall = (req: Request): boolean => req.get('x-own-call') === OWN_KEY;

/** One request to this server's own API, so that a change from elsewhere meets the rules of one made here. */
export async function localApi<Reply = Record<string, unknown>>(
  method: string,
  path: string,
  body?: unknown,
): Promise<Reply> {
  const port = process.env.ACTUAL_PORT || process.env.PORT || 3000;
  const answer = await fetch(`http://127.0.0.1:${port}/api${path}`, {
    method,
    headers: { 'Content-Type': 'application/json', 'x-own-call': OWN_KEY },
    body: body === undefined ? undefined : JSON.stringify(body),
  });
  const reply = parseJsonObject(await answer.text());
  if (answer.ok) return reply as Reply;
  throw localRefusal(method, path, answer.status, String(reply.error ?? ''));
}

const localRefusal = (method: string, path: string, status: number, reason: string) =>
  Object.assign(new Error(`${method} ${path} → HTTP ${status} ${reason}`.trimEnd()), { status, reason });
