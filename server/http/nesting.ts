import type { RequestHandler } from 'express';
import { httpError } from './errors';

/** Far beyond any real body. Thousands of levels overflow the stack of whatever copies or stores them. */
const DEEPEST = 64;

export const refuseDeepBodies: RequestHandler = (req, _res, next) => {
  if (isDeeperThan(DEEPEST, req.body)) throw httpError(400, 'The request is nested too deeply.');
  next();
};

function isDeeperThan(levels: number, value: unknown): boolean {
  if (typeof value !== 'object' || value === null) return false;
  return levels === 0 || Object.values(value).some(inner => isDeeperThan(levels - 1, inner));
}
