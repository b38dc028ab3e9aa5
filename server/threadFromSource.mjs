// Node 20 ignores `--import tsx` in a worker, so a worker that runs from its source starts here.
import { register } from 'tsx/esm/api';

register();
await import(process.argv[2]);
