import { requirePermissionIf } from '../access/permissions';
import { dbPromise } from '../db';
import { readFields } from '../http/body';
import { areaRouter } from '../http/router';
import { formSettings, managerSettings } from './columns';
import { deviceProfileRoutes } from './deviceProfileRoutes';
import { readSettings, saveSettings, shownSettings } from './record';
import { setterRoutes } from './setterRoutes';

export const settingsRoutes = areaRouter();

settingsRoutes.get('/business-settings', async (_req, res) => {
  res.json(await shownSettings(await dbPromise));
});

const savesManagerSettings = (body: unknown) => managerSettings.some(name => name in readFields(body));

// Pages save a part of the form too: what a body does not name stays as it is.
settingsRoutes.put(
  '/business-settings',
  requirePermissionIf(req => savesManagerSettings(req.body), 'settings.manage'),
  async (req, res) => {
    await saveSettings(await dbPromise, readSettings(req.body, formSettings));
    res.json({ success: true, message: 'Business settings updated.' });
  },
);

settingsRoutes.use(setterRoutes, deviceProfileRoutes);
