import express, { type Express } from 'express';
import { tabletLanGate } from './access/tabletGate';
import { waiterLanGate } from './access/waiterGate';
import { answerError } from './http/errors';
import { frontEnd, frontEndFolder } from './http/frontEnd';
import { allowKnownOrigins } from './http/origins';
import { apiRoutes } from './routes';

const LARGEST_BODY = 2 * 1024 * 1024;

/** The layers in the order in which a request meets them. */
export function createApp(): Express {
  const app = express();
  app.set('env', 'production');
  app.disable('x-powered-by');
  app.enable('case sensitive routing');
  app.enable('strict routing');

  app.use(allowKnownOrigins);
  app.use(express.json({ limit: LARGEST_BODY }));
  app.use('/api', tabletLanGate, waiterLanGate, apiRoutes);
  for (const layer of frontEnd(frontEndFolder())) app.use(layer);
  app.use(answerError);
  return app;
}
