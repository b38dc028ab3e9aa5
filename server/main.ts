import './brokenLog';
import { applyStagedRestore } from './backup/restore';
import { databaseFile } from './db/file';

// Before anything opens the shop's file: the backend opens it when it is loaded.
applyStagedRestore(databaseFile());
const { startDesktop } = await import('./desktop');
try {
  await startDesktop();
} catch (error) {
  console.error('[Server] Unexpected error:', error);
  process.exit(1);
}
