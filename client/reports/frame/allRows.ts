import { api } from '../../app/api';
import { REPORT_WITHIN } from '../../app/useLoad';
import { tellExport } from '../../office/ExportButton';

/** For a file: the reply with every row, where the page has only the first of them. A failure is told. */
export async function readAllRows<Reply>(path: string): Promise<Reply | undefined> {
  const reply = await api.get<Reply>(`${path}&rows=all`, { as: 'staff', within: REPORT_WITHIN });
  if (reply.ok) return reply.data;
  tellExport({ ok: false }, '');
  return undefined;
}
