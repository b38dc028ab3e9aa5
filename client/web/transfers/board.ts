import type { StockLocation, StockMatrixReply } from '../../../shared/web/stockMatrix';
import type { OpenRequestSummaryRow, TransferList } from '../../../shared/web/transfers';
import type { Reply, RequestOptions } from '../../app/api';
import { fetchStockMatrix } from '../../office/web/locations';
import { fetchOpenRequestSummary, fetchTransfers } from './calls';

export type Board = TransferList & { matrix: StockMatrixReply; requests: OpenRequestSummaryRow[] };

/** All that the page shows, as one answer. It can do without the open requests. */
export async function fetchBoard(options: RequestOptions): Promise<Reply<Board>> {
  const [list, matrix, summary] = await Promise.all([
    fetchTransfers(options),
    fetchStockMatrix(options),
    fetchOpenRequestSummary(options),
  ]);
  if (!list.ok) return list;
  if (!matrix.ok) return matrix;
  const { transfers = [], locations = [] } = list.data;
  const requests = (summary.ok && summary.data.items) || [];
  return { ...list, data: { transfers, locations, matrix: matrix.data, requests } };
}

/** The location that the session works in; none when it works in all of them. */
export const ownLocation = ({ matrix: { scope, locations } }: Board): string | undefined =>
  scope.all ? undefined : locations[0]?.id;

export const locationName = (locations: StockLocation[], id: string): string =>
  locations.find(location => location.id === id)?.name ?? id;
