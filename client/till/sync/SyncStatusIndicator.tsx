import { lazy, Suspense } from 'react';
import { isThinEngine } from '../../app/thinEngine';
import { SyncStatusChip } from './SyncStatusChip';

const ThinSyncStatus = lazy(async () => ({ default: (await import('./ThinSyncStatus')).ThinSyncStatus }));

/** The way to the cloud, as this kind of till goes it. */
export function SyncStatusIndicator({ variant }: { variant?: 'stack' | 'row' }) {
  if (!isThinEngine()) return <SyncStatusChip variant={variant} />;
  return (
    <Suspense>
      <ThinSyncStatus variant={variant} />
    </Suspense>
  );
}
