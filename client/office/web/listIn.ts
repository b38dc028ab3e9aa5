import type { Reply } from '../../app/api';

/** The list that a reply holds under a name. */
export function listIn<Name extends string, Row>(
  reply: Reply<{ [name in Name]: readonly Row[] } | undefined>,
  name: Name,
): Reply<Row[]> {
  if (!reply.ok) return reply;
  const rows = reply.data?.[name];
  return { ...reply, data: Array.isArray(rows) ? rows : [] };
}
