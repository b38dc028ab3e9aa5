import type { RequestHandler, Response } from 'express';
import { nowIso, setClock } from '../../../server/clock';
import { subscriberCount } from '../../../server/eventBus';
import { readFields, readText } from '../../../server/http/body';
import { httpError } from '../../../server/http/errors';
import { areaRouter } from '../../../server/http/router';
import type { DoneReply } from '../../../shared/replies';
import type { Business } from '../../../shared/web/session';
import { openBusiness } from '../businesses';
import { db } from '../database/handle';
import type { PostgresServer } from '../database/server';
import type { Family } from '../family';
import { bearerOf } from '../gate/pass';
import { isSame, switchKey } from '../secrets';
import type { SentMessage } from '../sent';
import { faultRoutes } from './faults';

type Layer = { route?: { path: string | string[]; methods: object }; handle: unknown };

type CloudHealth = ReturnType<typeof db.stats> & { database: string; listeners: number };

/** `/standin/`: what a test, or somebody trying things out, can do to the cloud from outside. */
export function switchRoutes(
  families: Family[],
  served: unknown[],
  postgres?: PostgresServer,
): RequestHandler {
  const switches = areaRouter();
  switches.use((req, _res, next) => {
    if (!isSame(bearerOf(req) ?? '', switchKey())) throw httpError(401, 'The switches need their key.');
    next();
  });
  switches.use(faultRoutes, ...families.flatMap(family => family.switches ?? []));

  switches.post('/businesses', async (req, res: Response<Business>) => {
    if (!/^[a-z0-9-]{1,40}$/.test(req.body?.id ?? ''))
      throw httpError(400, 'An id is small letters and digits.');
    res.status(201).json(await openBusiness(req.body));
  });

  /** The clock goes on from the time that it is set to. */
  switches.put('/clock', (req, res: Response<{ now: string }>) => {
    const ahead = Date.parse(readText(readFields(req.body).now)) - Date.now();
    setClock(Number.isNaN(ahead) ? undefined : () => Date.now() + ahead);
    res.json({ now: nowIso() });
  });

  switches.put('/database', async (req, res: Response<DoneReply>) => {
    if (!postgres) throw httpError(409, 'The database belongs to another process.');
    await (readFields(req.body).running ? postgres.start() : postgres.stop());
    res.json({ success: true });
  });

  switches.get('/health', (_req, res: Response<CloudHealth>) => {
    res.json({ ...db.stats(), database: db.availability.state(), listeners: subscriberCount() });
  });

  switches.get('/sent', async (_req, res: Response<SentMessage[]>) => {
    const sent = await db.all<Omit<SentMessage, 'message'> & { message: string }>(
      'SELECT * FROM sent ORDER BY id',
    );
    res.json(sent.map(row => ({ ...row, message: JSON.parse(row.message) })));
  });

  switches.delete('/sent', async (_req, res: Response<DoneReply>) => {
    await db.run('DELETE FROM sent');
    res.json({ success: true });
  });

  switches.get('/routes', (_req, res: Response<{ method: string; path: string }[]>) => {
    res.json(served.flatMap(routesOf));
  });
  return areaRouter().use('/standin', switches);
}

function routesOf(router: unknown): { method: string; path: string }[] {
  return ((router as { stack?: Layer[] }).stack ?? []).flatMap(({ route, handle }) => {
    if (!route) return routesOf(handle);
    return Object.keys(route.methods).flatMap(method => [route.path].flat().map(path => ({ method, path })));
  });
}
