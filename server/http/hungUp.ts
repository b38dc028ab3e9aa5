import type { IncomingMessage, ServerResponse } from 'node:http';

/**
 * To be asked after a wait in front of the body's reader. Who hung up meanwhile sent a body that can no longer be read,
 * and it would count as an empty one.
 */
export function hungUp(req: IncomingMessage, res: ServerResponse): boolean {
  if (req.socket.readable) return false;
  res.destroy();
  return true;
}
