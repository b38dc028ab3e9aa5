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

/** Asks only where the shop has the feature. */
const useRows = <Row>(isOn: boolean | undefined, path: string) =>
  useLoad<Row[]>(isOn ? path : null, { as: 'staff' }).data;

/**
 * The features without which somebody's money, meals, table, orders, goods or counts would be out of reach. Until that
 * is known, and where it cannot be read, a feature counts as in use.
 */
export function useFeaturesInUse({ features_resolved: has }: BusinessSettings): FeatureKey[] {
  const customers = useRows<Customer>(has?.customers_credit, '/api/customers?all=1');
  const suppliers = useRows<Supplier>(has?.suppliers, '/api/suppliers?all=1');
  const subscribers = useRows<Subscriber>(has?.subscriptions, '/api/subscriptions/subscribers');
  const stocktakes = useRows<ListedStocktake>(has?.stocktake, '/api/stocktake?everywhere=true');
  const debtors = useRows<SettlementAccount>(has?.sales_channels, '/api/settlement-accounts');
  const reservations = useRows<Reservation>(has?.tables, '/api/tables/reservations');
  const tables = useRows<FloorTable>(has?.tables, '/api/tables');
  const channels = useRows<SalesChannel>(has?.sales_channels, '/api/sales-channels');
  const preps = useRows<Prep>(has?.manufacturing, '/api/preps');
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
