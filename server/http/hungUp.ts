import type { Request, Response } from 'express';

/**
 * To be asked after a wait in front of the body's reader. Who hung up meanwhile sent a body that can no longer be read,
 * and it would count as an empty one.
 */
export function hungUp(req: Request, res: Response): boolean {
  if (req.socket.readable) return false;
  res.destroy();
  return true;
}
