import { type LoadCode, later } from '../app/page';
import { EarlyKeys } from './earlyKeys';

function dialog<Name extends string, Props extends object = object>(load: LoadCode<Name, Props>, name: Name) {
  return later(load, name, <EarlyKeys />);
}

/** The dialogs that a first sale can do without: the till opens before their code is there. */

export const CashMovementModal = dialog(() => import('./shift/CashMovementModal'), 'CashMovementModal');
export const CloseShiftModal = dialog(() => import('./shift/CloseShiftModal'), 'CloseShiftModal');
export const CustomerPicker = dialog(() => import('./checkout/CustomerPicker'), 'CustomerPicker');
export const HeldSalesDialog = dialog(() => import('./checkout/held/HeldSalesDialog'), 'HeldSalesDialog');
export const ModifierDialog = dialog(() => import('./options/TillModifierDialog'), 'TillModifierDialog');
export const OrderDetailsSheet = dialog(() => import('./checkout/OrderDetailsSheet'), 'OrderDetailsSheet');
export const PlaceOrderDialog = dialog(() => import('./checkout/PlaceOrderDialog'), 'PlaceOrderDialog');
export const QuickItemDialog = dialog(() => import('./products/QuickItemDialog'), 'QuickItemDialog');
export const ReturnFlowModal = dialog(() => import('./returns/ReturnFlowModal'), 'ReturnFlowModal');
export const SplitPaymentDialog = dialog(() => import('./checkout/SplitPaymentDialog'), 'SplitPaymentDialog');
export const StopSellingDialog = dialog(() => import('./products/StopSellingDialog'), 'StopSellingDialog');
export const SubscriptionModal = dialog(
  () => import('./checkout/meals/SubscriptionModal'),
  'SubscriptionModal',
);
export const WeighDialog = dialog(() => import('./products/WeighDialog'), 'WeighDialog');

/** Nor does a first sale serve a table. */

export const FireCourseButton = later(() => import('./table/FireCourseButton'), 'FireCourseButton');
export const SentLines = later(() => import('./table/SentLines'), 'SentLines');
export const TableCheckout = later(() => import('./table/TableCheckout'), 'TableCheckout');
