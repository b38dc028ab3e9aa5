import { Outlet, type RouteObject, useRouteError } from 'react-router';

/**
 * Every address of the shop's application. A page joins here with its own code, fetched when it is first
 * opened: `{ path: 'orders-log', Component: page(() => import('../orders/OrdersLog'), 'OrdersLog') }`.
 */
const pages: RouteObject[] = [{ path: '*', element: null }];

/** Around every page: what lasts while the address changes. */
function EveryPage() {
  return <Outlet />;
}

/** The application's own error screen shows what a page throws, not the router's. */
function PassOn(): never {
  throw useRouteError();
}

export const routes: RouteObject[] = [{ Component: EveryPage, ErrorBoundary: PassOn, children: pages }];
