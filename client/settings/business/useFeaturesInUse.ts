import { isAccountSettled } from '../../../shared/accounts';
import type { BusinessSettings } from '../../../shared/businessSettings';
import type { Customer } from '../../../shared/customers';
import type { FeatureKey } from '../../../shared/features';
import type { Subscriber } from '../../../shared/mealPlans';
import type { Supplier } from '../../../shared/purchasing/suppliers';
import type { ListedStocktake } from '../../../shared/stock/stocktake';
import { useLoad } from '../../app/reading/useLoad';

const STAFF = { as: 'staff' } as const;
const SUBSCRIBERS = '/api/subscriptions/subscribers';
const STOCKTAKES = '/api/stocktake?everywhere=true';

/**
 * The features without which somebody's money, meals or counts would be out of reach. Until that is known, and where it
 * cannot be read, a feature counts as in use.
 */
export function useFeaturesInUse({ features_resolved: has }: BusinessSettings): FeatureKey[] {
  const customers = useLoad<Customer[]>(has?.customers_credit ? '/api/customers?all=1' : null, STAFF).data;
  const suppliers = useLoad<Supplier[]>(has?.suppliers ? '/api/suppliers?all=1' : null, STAFF).data;
  const subscribers = useLoad<Subscriber[]>(has?.subscriptions ? SUBSCRIBERS : null, STAFF).data;
  const stocktakes = useLoad<ListedStocktake[]>(has?.stocktake ? STOCKTAKES : null, STAFF).data;
  const hasAccount = ({ balance }: { balance: number }) => !isAccountSettled(balance);
  const hasMeals = ({ active_subscription, next_start }: Subscriber) =>
    Boolean(next_start || active_subscription?.balances.some(({ remaining }) => remaining > 0));
  const uses: [FeatureKey, boolean | undefined][] = [
    ['customers_credit', customers?.some(hasAccount)],
    ['suppliers', suppliers?.some(hasAccount)],
    ['subscriptions', subscribers?.some(hasMeals)],
    ['stocktake', stocktakes?.some(({ status }) => status === 'open')],
  ];
  return uses.filter(([, isUsed]) => isUsed !== false).map(([key]) => key);
}
