import type { SyncConflict } from './conflicts';

/** What a till tells of its way to the cloud; a shop without one answers `configured` false. */
export type SyncStatus = {
  configured?: boolean;
  unsynced?: number;
  /** Rows that are no longer tried. */
  stuck?: number;
  last_sync_at?: string;
  last_error?: string;
  last_pull_at?: string;
  last_pull_error?: string;
  pull_enabled?: boolean;
  conflicts?: SyncConflict[];
  conflicts_unseen?: number;
};
