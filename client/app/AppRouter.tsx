import type { ReactNode } from 'react';
import { ErrorBoundary } from './ErrorBoundary';
import { OnScreenKeyboard } from './keyboard/OnScreenKeyboard';
import { LoadingTile } from './LoadingTile';
import { useLostDeviceSession } from './linking/useLostDeviceSession';
import { NotifyProvider } from './NotifyProvider';
import { isOnlineTill } from './onlineTill';
import { page } from './page';
import { ShopApp } from './ShopApp';
import { useWebSession } from './useWebSession';
import { worldOf } from './world';

const CannotReachScreen = page(() => import('./connection/CannotReachScreen'), 'CannotReachScreen');
const OnlineTillLinkScreen = page(() => import('./linking/OnlineTillLinkScreen'), 'OnlineTillLinkScreen');
const OwnerLoginScreen = page(() => import('./owner/OwnerLoginScreen'), 'OwnerLoginScreen');
const ResetPasswordScreen = page(() => import('./owner/ResetPasswordScreen'), 'ResetPasswordScreen');

/** One page serves the shop, its waiters and kitchen, and the owner's web account; this decides which it is. */
export function AppRouter() {
  const { session, probeAgain } = useWebSession();
  const lost = useLostDeviceSession();
  const world = worldOf({
    path: location.pathname,
    session,
    onlineTill: isOnlineTill(),
    linkLost: lost !== null,
  });
  if (world === 'loading') return <LoadingTile />;

  const screens: Partial<Record<typeof world, ReactNode>> = {
    'reset-password': <ResetPasswordScreen />,
    'till-unreachable': <CannotReachScreen onRetry={probeAgain} />,
    'web-unreachable': <CannotReachScreen variant="web" onRetry={probeAgain} />,
    'till-link': (
      <OnScreenKeyboard>
        <OnlineTillLinkScreen reason={lost?.message} />
      </OnScreenKeyboard>
    ),
    'owner-login': <OwnerLoginScreen expired={session?.expired} onSuccess={probeAgain} />,
  };
  return (
    <ErrorBoundary key={world}>
      <NotifyProvider>{screens[world] ?? <ShopApp />}</NotifyProvider>
    </ErrorBoundary>
  );
}
