import { api, type Reply, type RequestOptions } from '../../app/api';
import { knownText } from '../../i18n/texts';

type Method = 'get' | 'post' | 'put' | 'patch' | 'delete';

/** A request to `/api/web/`, where a refusal's sentence stands in `message` and its code in `error`. */
export async function askWeb<T, Body = unknown>(
  method: Method,
  path: string,
  { body, ...options }: RequestOptions & { body?: Body; failure: string },
): Promise<Reply<T>> {
  const url = `/api/web/${path}`;
  return inWebWords(await (method === 'get' ? api.get<T>(url, options) : api[method]<T>(url, body, options)));
}

/** A refusal with its sentence as the error. */
export const inWebWords = <T>(reply: Reply<T>): Reply<T> =>
  reply.ok ? reply : { ...reply, error: replyErrorMessage(reply) };

export const replyErrorMessage = ({ data: { message }, error }: Reply & { ok: false }): string =>
  typeof message === 'string' && message !== '' ? knownText(message) : error;

/** The list that a reply holds under a name. */
export function listIn<Name extends string, Row>(
  reply: Reply<{ [name in Name]: readonly Row[] } | undefined>,
  name: Name,
): Reply<Row[]> {
  if (!reply.ok) return reply;
  const rows = reply.data?.[name];
  return { ...reply, data: Array.isArray(rows) ? rows : [] };
}
