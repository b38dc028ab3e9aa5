import { later } from '../app/page';

/** The dialogs that a first sale can do without: the till opens before their code is there. */

export const CashMovementModal = later(() => import('./shift/CashMovementModal'), 'CashMovementModal');
export const CloseShiftModal = later(() => import('./shift/CloseShiftModal'), 'CloseShiftModal');
export const CustomerPicker = later(() => import('./checkout/CustomerPicker'), 'CustomerPicker');
export const HeldSalesDialog = later(() => import('./checkout/held/HeldSalesDialog'), 'HeldSalesDialog');
export const ModifierDialog = later(() => import('./options/TillModifierDialog'), 'TillModifierDialog');
export const OrderDetailsSheet = later(() => import('./checkout/OrderDetailsSheet'), 'OrderDetailsSheet');
export const PlaceOrderDialog = later(() => import('./checkout/PlaceOrderDialog'), 'PlaceOrderDialog');
export const QuickItemDialog = later(() => import('./products/QuickItemDialog'), 'QuickItemDialog');
export const ReturnFlowModal = later(() => import('./returns/ReturnFlowModal'), 'ReturnFlowModal');
export const SplitPaymentDialog = later(() => import('./checkout/SplitPaymentDialog'), 'SplitPaymentDialog');
export const StopSellingDialog = later(() => import('./products/StopSellingDialog'), 'StopSellingDialog');
export const SubscriptionModal = later(
  () => import('./checkout/meals/SubscriptionModal'),
  'SubscriptionModal',
);
export const WeighDialog = later(() => import('./products/WeighDialog'), 'WeighDialog');

/** Nor does a first sale serve a table. */

export const FireCourseButton = later(() => import('./table/FireCourseButton'), 'FireCourseButton');
export const SentLines = later(() => import('./table/SentLines'), 'SentLines');
export const TableCheckout = later(() => import('./table/TableCheckout'), 'TableCheckout');
