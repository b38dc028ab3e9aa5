import express, { type ErrorRequestHandler, type Express, type RequestHandler } from 'express';
import { answerError } from './http/errors';
import { frontEnd, frontEndFolder } from './http/frontEnd';
import { refuseDeepBodies } from './http/nesting';
import { allowOrigins, refuseForeignWrites } from './http/origins';

const LARGEST_BODY = 2 * 1024 * 1024;

/** What the full desktop, the thin till and the hosted server each do in their own way. */
export type Host = {
  /** Whether pages of this origin may write here and read our answers. */
  knowsOrigin: (origin: string) => boolean;
  /** What stands before everything under `/api`. */
  gates: RequestHandler[];
  /** What is served under `/api`, in the order in which it matches. */
  routes: RequestHandler[];
  /** What is served outside `/api`, before the built screens. */
  outside?: RequestHandler[];
  /** Paths that take a whole catalog with its pictures in one body. */
  bulkPaths?: string[];
  /** Failures that this host answers in its own way; it passes the others on. */
  failures?: ErrorRequestHandler[];
};

/** The layers in the order in which a request meets them. */
export function createApp(host: Host): Express {
  const { knowsOrigin, gates, routes, outside = [], bulkPaths = [], failures = [] } = host;
  const app = express();
  app.set('env', 'production');
  app.disable('x-powered-by');
  app.enable('case sensitive routing');
  app.enable('strict routing');

  app.use(allowOrigins(knowsOrigin), refuseForeignWrites(knowsOrigin));
  for (const path of bulkPaths) app.use(path, express.json({ limit: 64 * LARGEST_BODY }));
  app.use(express.json({ limit: LARGEST_BODY }), refuseDeepBodies);
  app.use('/api', ...gates, ...routes);
  for (const layer of [...outside, ...frontEnd(frontEndFolder())]) app.use(layer);
  app.use(...failures, answerError);
  return app;
}
