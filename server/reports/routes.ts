import { areaRouter } from '../http/router';
import { type ReportName, reports } from './catalog';
import { runReport } from './run';

/** Reports only read. Who reaches them is for the gates in front of the routes to say. */
export const reportRoutes = areaRouter();

for (const path of Object.keys(reports)) {
  reportRoutes.get(path, async (req, res) => {
    const query = { ...req.query, ...req.params, pinned: Boolean(req.ownerSession?.branch) };
    const json = await runReport(path as ReportName, query);
    // Not `res.send`: it would take a digest of megabytes on the selling thread.
    res.writeHead(200, { 'Content-Type': 'application/json; charset=utf-8', 'Content-Length': json.length });
    res.end(json);
  });
}
