import { localApi } from '../../server/http/localApi';
import type { SaleReply, SaleRequest } from '../../shared/orders/sale';

/** Books through the engine's own order route, as the till's screen would. Rejects with what the route said. */
export function bookLocally(sale: SaleRequest): Promise<SaleReply> {
  return localApi<SaleReply>('POST', '/orders', sale).catch(error => {
    throw error.status ? new Error(error.reason || `booking the order failed (${error.status})`) : error;
  });
}
