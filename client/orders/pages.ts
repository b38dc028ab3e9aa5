import { type AdminPages, page } from '../app/pages/page';

const OrdersHistory = page(() => import('./history/OrdersHistory'), 'OrdersHistory');

export const pages: AdminPages = { orders: OrdersHistory, 'reports/sales/orders': OrdersHistory };
