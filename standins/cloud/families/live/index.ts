import { extname } from 'node:path';
import type { Response } from 'express';
import { frontEndFolder } from '../../../../server/http/frontEndFolder';
import { areaRouter } from '../../../../server/http/router';
import { tzFromQuery } from '../../../../server/sales/window';
import type { DevicesReportReply } from '../../../../shared/web/devices';
import type { LiveSnapshot } from '../../../../shared/web/live';
import type { Family } from '../../family';
import { devicesReport, noteContact } from './devices';
import { liveSnapshot } from './snapshot';

const routes = areaRouter().use(noteContact);
const outside = areaRouter();

routes.get('/web/live', async (req, res: Response<LiveSnapshot>) => {
  const tz = tzFromQuery(req.query) ?? new Date().getTimezoneOffset();
  res.json(await liveSnapshot(req.caller.pass.branch_id, tz));
});

routes.get('/web/reports/devices', async (req, res: Response<DevicesReportReply>) => {
  res.json(await devicesReport(req.caller.pass.branch_id));
});

/** The phone app's one page; its worker and icons lie among the built files. */
outside.get(['/m', '/m/{*screen}'], (req, res, next) => {
  if (['.js', '.png'].includes(extname(req.path))) return next();
  res.set('Cache-Control', 'no-cache').sendFile('manager.html', { root: frontEndFolder() });
});

export const family: Family = { routes, outside };
