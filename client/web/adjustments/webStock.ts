import type { DoneReply } from '../../../shared/replies';
import type {
  AdjustmentDocuments,
  AdjustmentList,
  AdjustmentReasonSets,
  AdjustmentReply,
  AdjustmentRequest,
  ShrinkageReply,
} from '../../../shared/web/adjustments';
import type { Reply } from '../../app/api';
import { REPORT_WITHIN } from '../../app/reading/useLoad';
import { translate } from '../../i18n/language';
import { withQuery } from '../../office/useFilters';
import { askWeb, listIn } from '../../office/web/webApi';

const listOf = (codes: unknown): string[] => (Array.isArray(codes) ? codes : []);

export async function fetchAdjustmentReasonSets(): Promise<Reply<AdjustmentReasonSets>> {
  const reply = await askWeb<Partial<AdjustmentReasonSets> | undefined>('get', 'adjustments/reasons', {
    failure: translate('Could not load adjustment reasons.'),
  });
  if (!reply.ok) return reply;
  const { reasons, loss, neutral } = reply.data ?? {};
  return { ...reply, data: { reasons: listOf(reasons), loss: listOf(loss), neutral: listOf(neutral) } };
}

export const fetchAdjustmentReasons = async () => listIn(await fetchAdjustmentReasonSets(), 'reasons');

export const fetchAdjustments = async (filter: {
  reason?: string;
  from?: string;
  to?: string;
  limit?: number;
}) =>
  listIn(
    await askWeb<AdjustmentList>('get', withQuery('adjustments', filter), {
      failure: translate('Could not load stock adjustments.'),
    }),
    'adjustments',
  );

export const fetchAdjustmentDocuments = async (limit = 50) =>
  listIn(
    await askWeb<AdjustmentDocuments>('get', withQuery('adjustments/documents', { limit }), {
      failure: translate('Could not load adjustment documents.'),
    }),
    'documents',
  );

export const fetchShrinkage = (query: { from?: string; to?: string; items?: number }) =>
  askWeb<ShrinkageReply>('get', withQuery('adjustments/shrinkage', query), {
    within: REPORT_WITHIN,
    failure: translate('Could not load the shrinkage report.'),
  });

export const recordAdjustment = (body: AdjustmentRequest, callerId: string) =>
  askWeb<AdjustmentReply, AdjustmentRequest>('post', 'adjustments', {
    body,
    callerId,
    failure: translate('Could not record the adjustment.'),
  });

export const cancelAdjustment = (id: string, callerId: string) =>
  askWeb<DoneReply>('post', `adjustments/${encodeURIComponent(id)}/cancel`, {
    body: {},
    callerId,
    failure: translate('Could not cancel the adjustment.'),
  });
