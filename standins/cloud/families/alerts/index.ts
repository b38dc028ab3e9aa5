import type { Response } from 'express';
import { areaRouter } from '../../../../server/http/router';
import type { AlertSettingsReply, AlertTestReply } from '../../../../shared/web/alerts';
import type { Family } from '../../family';
import { requireFeature } from '../../gate/feature';
import { deliver, inboxRoutes, inboxTables } from './inbox';
import { alertSettings, saveAlertSettings, settingsTable } from './settings';
import { subjectsTable } from './subjects';
import { startSweeping, sweep, sweepAfterwards } from './sweep';
import { channelRoutes, channelsTable, chatPages, chatSwitches } from './telegram';

const routes = areaRouter().use(sweepAfterwards);
const switches = areaRouter().use(chatSwitches);

routes.use('/web/alerts', requireFeature('owner_alerts'));
routes.use(inboxRoutes, channelRoutes);

routes.get('/web/alerts/settings', async (_req, res: Response<AlertSettingsReply>) => {
  res.json({ settings: await alertSettings() });
});

routes.put('/web/alerts/settings', async (req, res: Response<AlertSettingsReply>) => {
  res.json({ settings: await saveAlertSettings(req.body) });
});

routes.post('/web/alerts/test', async (_req, res: Response<AlertTestReply>) => {
  const test = { title: 'تنبيه تجريبي', body: 'ستصلك تنبيهات المحل هنا.', url: '/admin/alerts' };
  res.json(await deliver({ ...test, kind: 'test', tag: 'test' }));
});

switches.post('/businesses/:business/sweep', async (req, res: Response<{ raised: number }>) => {
  res.json({ raised: await sweep(req.params.business) });
});

export const family: Family = {
  tables: [settingsTable, channelsTable, subjectsTable, ...inboxTables],
  routes,
  outside: chatPages,
  switches,
  start: startSweeping,
};
