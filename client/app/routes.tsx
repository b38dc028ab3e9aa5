import { Outlet, type RouteObject, useRouteError } from 'react-router';
import { TillProviders } from '../till/TillProviders';
import { AdminRoute } from './AdminRoute';
import { knowPages } from './addresses';
import { PinQuestion } from './approval/PinQuestion';
import { DatabaseDownBanner, OfflineBanner } from './connection/Banners';
import { PlatformNotices } from './platform/PlatformNotices';
import { UpdateReadyBanner } from './platform/UpdateReadyBanner';
import { CashierProvider } from './session/CashierProvider';
import { HomeRoute, TillRoute } from './TillRoute';

/** The pages of the back office; addresses without `/admin/`. */
const adminPages: RouteObject[] = [{ path: '*', element: null }];

/**
 * Every address of the shop's application. A page joins here with its own code, fetched when it is first
 * opened: `{ path: 'orders-log', Component: page(() => import('../orders/OrdersLog'), 'OrdersLog') }`.
 */
const pages: RouteObject[] = [
  { path: '/', Component: HomeRoute },
  { path: 'till', Component: TillRoute },
  { path: 'admin', Component: AdminRoute, children: adminPages },
  { path: '*', element: null },
];
knowPages(pages);

/** Around every page: what lasts while the address changes. */
function EveryPage() {
  return (
    <div className="tv-window">
      <DatabaseDownBanner />
      <OfflineBanner />
      <PlatformNotices />
      <CashierProvider>
        <TillProviders>
          <Outlet />
        </TillProviders>
      </CashierProvider>
      <PinQuestion />
      <UpdateReadyBanner />
    </div>
  );
}

/** The application's own error screen shows what a page throws, not the router's. */
function PassOn(): never {
  throw useRouteError();
}

export const routes: RouteObject[] = [{ Component: EveryPage, ErrorBoundary: PassOn, children: pages }];
