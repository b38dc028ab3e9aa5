import { isLinked, readSyncConfig, webUrl } from '../../server/cloud/config';
import { networkFailure } from '../../server/cloud/exchange';
import type { Driver } from '../../server/db/contract';
import { parseJson } from '../../shared/json';

export type CloudLink = { base: string; token: string };

const CLOUD_TIMEOUT_MS = 12_000;

/** Read at every call, so that a new link holds at once. Null while the till is not linked. */
export async function cloudLink(db: Driver): Promise<CloudLink | null> {
  const config = await readSyncConfig(db).catch(() => undefined);
  if (!config || !isLinked(config)) return null;
  return { base: webUrl(config, ''), token: config.web_push_token };
}

/** An answer that was under way while the till was linked anew may be another business's. */
export const isStillLinked = async (db: Driver, { token }: CloudLink) =>
  (await cloudLink(db))?.token === token;

type Ask = { method?: string; body?: unknown; headers?: Record<string, string>; timeoutMs: number };

export type CloudAnswer = { status: number; ok: boolean; bytes: ArrayBuffer; etag: string };

/** Rejects when no whole answer arrives in time. */
export async function askCloud(link: CloudLink, path: string, ask: Ask): Promise<CloudAnswer> {
  const { method, body, headers, timeoutMs } = ask;
  const signal = AbortSignal.timeout(timeoutMs);
  const reply = await fetch(`${link.base}/api${path}`, {
    method,
    signal,
    body: body === undefined ? undefined : JSON.stringify(body),
    headers: {
      Authorization: `Bearer ${link.token}`,
      ...(body !== undefined && { 'Content-Type': 'application/json' }),
      ...headers,
    },
  }).catch(error => {
    throw new Error(networkFailure(error, link.token));
  });
  const bytes = await reply.arrayBuffer().catch(() => {
    signal.throwIfAborted();
    return new ArrayBuffer(0);
  });
  return { status: reply.status, ok: reply.ok, bytes, etag: reply.headers.get('etag') ?? '' };
}

/** For what a cashier waits for. `body` is null when it is no JSON, as a captive portal's page. */
export async function cloud(link: CloudLink, method: 'GET' | 'POST', path: string, body?: unknown) {
  const answer = await askCloud(link, path, { method, body, timeoutMs: CLOUD_TIMEOUT_MS });
  return { status: answer.status, body: parseJson(textOf(answer)) };
}

export const textOf = ({ bytes }: CloudAnswer) => new TextDecoder().decode(bytes);

export const refusalText = (answer: CloudAnswer) => `HTTP ${answer.status} ${textOf(answer).slice(0, 200)}`;
