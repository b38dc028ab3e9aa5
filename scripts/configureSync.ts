// npm run configure-sync -- <business id> <ingest key> [ingest address]: turns the cloud sync on without a screen.
import { saveAccount } from '../server/cloud/account';
import { readSyncConfig } from '../server/cloud/config';
import { countUnsent } from '../server/cloud/outbox/queue';
import { inTransaction } from '../server/db/contract';

const [business_id, ingest_key, address] = process.argv.slice(2);
if (!business_id || !ingest_key) {
  console.error('Usage: configure-sync <business id> <ingest key> [ingest address]');
  process.exit(1);
}

const db = await (await import('../server/db')).dbPromise;
const ingest_url =
  address ||
  process.env.TAVLIN_INGEST_URL ||
  (await readSyncConfig(db)).ingest_url ||
  'https://cloud.tavlin.invalid/ingest';
await inTransaction(db, tx =>
  saveAccount(tx, { business_id, ingest_key, ingest_url, enabled: 1, last_error: '' }),
);
console.log(`✓ Cloud sync enabled for business ${business_id}`);
console.log(`  Ingest URL: ${ingest_url}`);
console.log(`  Unsynced rows queued: ${await countUnsent(db)} (will push within ~1 min)`);
process.exit(0);
