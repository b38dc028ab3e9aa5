import { localApi } from '../../server/http/localApi';

type Booked = { orderId: string; orderSeq?: number | null; warnings?: unknown };

/** Books through the engine's own order routes, as the till's screen would. Rejects with what the route said. */
export function bookLocally(path: string, body: object): Promise<Booked> {
  return localApi<Booked>('POST', path, body).catch(error => {
    throw error.status ? new Error(error.reason || `booking the order failed (${error.status})`) : error;
  });
}
