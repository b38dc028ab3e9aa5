// The cloud as tests and benchmarks start it: empty, told its options as JSON, and answering where it listens.
import { startCloud } from './start';

const { port, key, databaseUrl, end } = await startCloud(JSON.parse(process.argv[2]!));
// Whoever started it may have gone meanwhile.
if (!process.connected) await end();
process.send!({ port, key, databaseUrl });
