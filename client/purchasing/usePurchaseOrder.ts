import type { PurchaseOrder } from '../../shared/purchasing/orders';
import { useLoad } from '../app/reading/useLoad';

export const orderPath = (id: string): string => `/api/purchase-orders/${encodeURIComponent(id)}`;

/** An order with its lines, as it stands now; null loads nothing. */
export const usePurchaseOrder = (id: string | null) =>
  useLoad<PurchaseOrder>(id === null ? null : orderPath(id), { as: 'staff' });
