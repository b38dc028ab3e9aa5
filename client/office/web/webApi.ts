import { api, type Reply, type RequestOptions } from '../../app/api';

type Method = 'get' | 'post' | 'put' | 'patch' | 'delete';

/** A request to `/api/web/`. */
export function askWeb<T, Body = unknown>(
  method: Method,
  path: string,
  { body, ...options }: RequestOptions & { body?: Body; failure: string },
): Promise<Reply<T>> {
  const url = `/api/web/${path}`;
  return method === 'get' ? api.get<T>(url, options) : api[method]<T>(url, body, options);
}

/** The list that a reply holds under a name. */
export function listIn<Name extends string, Row>(
  reply: Reply<{ [name in Name]: readonly Row[] } | undefined>,
  name: Name,
): Reply<Row[]> {
  if (!reply.ok) return reply;
  const rows = reply.data?.[name];
  return { ...reply, data: Array.isArray(rows) ? rows : [] };
}
