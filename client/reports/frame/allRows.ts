import type { ReportQuery } from '../../../shared/reports/query';
import { api } from '../../app/api';
import { REPORT_WITHIN } from '../../app/reading/useLoad';
import { tellExport } from '../../office/ExportButton';
import { withQuery } from '../../office/useFilters';

/** For a file: the reply with every row, where the page has only the first of them. A failure is told. */
export async function readAllRows<Reply>(path: string, query: ReportQuery): Promise<Reply | undefined> {
  const address = withQuery(path, { ...query, rows: 'all' });
  const reply = await api.get<Reply>(address, { as: 'staff', within: REPORT_WITHIN });
  if (reply.ok) return reply.data;
  tellExport({ ok: false }, '');
  return undefined;
}
