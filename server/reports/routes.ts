import { type AreaRouter, areaRouter } from '../http/router';
import { type ReportName, reports } from './catalog';
import { runReport } from './run';

const paths = Object.keys(reports) as ReportName[];

/**
 * Reports only read. Who reaches them is for the gates in front of the routes to say, and what each answers for its
 * function in the catalog.
 */
export const reportRoutes = routesOf(paths.filter(path => path !== '/cost-analysis'));

/** It goes with the running costs, which a thin till does not keep. */
export const costRoutes = routesOf(['/cost-analysis']);

function routesOf(names: ReportName[]): AreaRouter {
  const routes = areaRouter();
  for (const name of names) {
    routes.get(name, async (req, res) => {
      const query = { ...req.query, ...req.params, pinned: Boolean(req.ownerSession?.branch) };
      const json = await runReport(name, query);
      // Not `res.send`: it would take a digest of megabytes on the selling thread.
      res.writeHead(200, {
        'Content-Type': 'application/json; charset=utf-8',
        'Content-Length': json.length,
      });
      res.end(json);
    });
  }
  return routes;
}
