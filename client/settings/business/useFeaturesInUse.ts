import { isAccountSettled } from '../../../shared/accounts';
import type { BusinessSettings } from '../../../shared/businessSettings';
import type { Customer } from '../../../shared/customers';
import type { FeatureKey } from '../../../shared/features';
import type { Subscriber } from '../../../shared/mealPlans';
import type { SalesChannel } from '../../../shared/money/salesChannels';
import type { SettlementAccount } from '../../../shared/money/settlementAccounts';
import type { Supplier } from '../../../shared/purchasing/suppliers';
import type { Prep } from '../../../shared/stock/preps';
import type { ListedStocktake } from '../../../shared/stock/stocktake';
import type { FloorTable, Reservation } from '../../../shared/tables';
import { useLoad } from '../../app/reading/useLoad';
import { useLocationsLoad } from '../../office/web/useLocations';
import { FEATURE_SWITCHES, type SwitchedFeature } from './featureSwitches';

const STAFF = { as: 'staff' } as const;
const SUBSCRIBERS = '/api/subscriptions/subscribers';
const STOCKTAKES = '/api/stocktake?everywhere=true';
const DEBTORS = '/api/settlement-accounts';
const RESERVATIONS = '/api/tables/reservations';

/**
 * The features without which somebody's money, meals, table, orders, goods or counts would be out of reach. Until that
 * is known, and where it cannot be read, a feature counts as in use.
 */
export function useFeaturesInUse({ features_resolved: has }: BusinessSettings): FeatureKey[] {
  const customers = useLoad<Customer[]>(has?.customers_credit ? '/api/customers?all=1' : null, STAFF).data;
  const suppliers = useLoad<Supplier[]>(has?.suppliers ? '/api/suppliers?all=1' : null, STAFF).data;
  const subscribers = useLoad<Subscriber[]>(has?.subscriptions ? SUBSCRIBERS : null, STAFF).data;
  const stocktakes = useLoad<ListedStocktake[]>(has?.stocktake ? STOCKTAKES : null, STAFF).data;
  const debtors = useLoad<SettlementAccount[]>(has?.sales_channels ? DEBTORS : null, STAFF).data;
  const reservations = useLoad<Reservation[]>(has?.tables ? RESERVATIONS : null, STAFF).data;
  const tables = useLoad<FloorTable[]>(has?.tables ? '/api/tables' : null, STAFF).data;
  const channels = useLoad<SalesChannel[]>(has?.sales_channels ? '/api/sales-channels' : null, STAFF).data;
  const preps = useLoad<Prep[]>(has?.manufacturing ? '/api/preps' : null, STAFF).data;
  const locations = useLocationsLoad().data?.locations;
  const hasAccount = ({ balance }: { balance: number }) => !isAccountSettled(balance);
  const hasMeals = ({ active_subscription, next_start }: Subscriber) =>
    Boolean(next_start || active_subscription?.balances.some(({ remaining }) => remaining > 0));
  const uses: Record<SwitchedFeature, boolean | undefined> = {
    customers_credit: customers?.some(hasAccount),
    suppliers: suppliers?.some(hasAccount),
    subscriptions: subscribers?.some(hasMeals),
    sales_channels:
      channels &&
      (channels.some(({ is_active, is_default }) => is_active && !is_default) ||
        debtors?.some(account => account.type === 'receivable' && hasAccount(account))),
    // Guests still order with the codes on the tables.
    tables: tables && (tables.length > 0 || reservations?.some(({ status }) => status === 'booked')),
    manufacturing: preps && preps.length > 0,
    central_warehouse: locations && locations.length > 1,
    stocktake: stocktakes?.some(({ status }) => status === 'open'),
    // No money, meals, tables, goods or counts depend on these.
    promotions: false,
    weighed_barcode: false,
    expiry_tracking: false,
    shifts_required: false,
  };
  return FEATURE_SWITCHES.map(([key]) => key).filter(key => uses[key] !== false);
}
