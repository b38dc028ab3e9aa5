import { parseJsonObject } from '../../shared/json';

/** One request to this server's own API, so that a change from elsewhere meets the rules of one made here. */
export async function localApi<Reply = Record<string, unknown>>(
  method: string,
  path: string,
  body?: unknown,
): Promise<Reply> {
  const port = process.env.ACTUAL_PORT || process.env.PORT || 3000;
  const answer = await fetch(`http://127.0.0.1:${port}/api${path}`, {
    method,
    headers: { 'Content-Type': 'application/json' },
    body: body === undefined ? undefined : JSON.stringify(body),
  });
  const reply = parseJsonObject(await answer.text());
  if (answer.ok) return reply as Reply;
  throw localRefusal(method, path, answer.status, String(reply.error ?? ''));
}

export const localRefusal = (method: string, path: string, status: number, reason: string) =>
  Object.assign(new Error(`${method} ${path} → HTTP ${status} ${reason}`.trimEnd()), { status, reason });
