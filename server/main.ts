import { applyStagedRestore } from './backup/restore';
import { databaseFile } from './db/file';

// Before anything opens the shop's file: the backend opens it when it is loaded.
applyStagedRestore(databaseFile());
const { startBackend } = await import('./backend');
const { shopWorkers } = await import('./shopWorkers');
await startBackend({ workers: shopWorkers });
