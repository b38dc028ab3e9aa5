import { ErrorBoundary } from './ErrorBoundary';
import { LoadingTile } from './LoadingTile';
import { NotifyProvider } from './NotifyProvider';
import { isOnlineTill } from './onlineTill';
import { ShopApp } from './ShopApp';
import { useWebSession } from './useWebSession';
import { worldOf } from './world';

/** One page serves the shop, its waiters and kitchen, and the owner's web account; this decides which it is. */
export function AppRouter() {
  const { session } = useWebSession();
  const world = worldOf({ path: location.pathname, session, onlineTill: isOnlineTill() });
  if (world === 'loading') return <LoadingTile />;
  return (
    <ErrorBoundary key={world}>
      <NotifyProvider>
        <ShopApp />
      </NotifyProvider>
    </ErrorBoundary>
  );
}
