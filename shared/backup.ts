export type BackupSettingsReply = {
  /** Empty: no copy outside this machine. */
  external_path: string;
  auto_enabled: boolean;
  keep_count: number;
  last_backup_at: string;
  last_error: string;
  local_dir: string;
};

export type ListedBackup = { name: string; path: string; size: number; location: 'local' | 'external' };

/** `local` and `external` are the files that were written; one of them is enough for `ok`. */
export type BackupRun = { ok: boolean; local: string | null; external: string | null; errors: string[] };
