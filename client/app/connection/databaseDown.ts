import { type Reply, watchReplies } from '../api';
import { createStore } from '../store';

/** The server answers, but says that its database does not. */
export const databaseDown = createStore(false);

export const saysDatabaseDown = (reply: Reply): boolean =>
  !reply.ok && reply.status === 503 && reply.code === 'db_unavailable';

/** Returns what ends the watch. */
export const installDatabaseWatcher = (): (() => void) =>
  watchReplies((_path, reply) => {
    if (reply.ok) databaseDown.set(false);
    else if (saysDatabaseDown(reply)) databaseDown.set(true);
  });
