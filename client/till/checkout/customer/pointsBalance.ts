import type { Customer } from '../../../../shared/customers';
import { api } from '../../../app/api';
import type { CartActions } from '../../cart/cart';

/** While a sale waited, or at another till, its customer may have used the points that it shows. */
export async function readPointsAgain({ freeze, setPointsBalance }: CartActions): Promise<void> {
  const shown = freeze().loyaltyCustomer;
  if (!shown) return;
  const search = new URLSearchParams({ search: shown.name });
  const reply = await api.get<Customer[]>(`/api/customers?${search}`, { fresh: true, within: 5000 });
  const customer = reply.ok && reply.data.find(({ id }) => id === shown.id);
  if (customer) setPointsBalance(customer);
}
