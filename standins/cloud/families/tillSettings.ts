import { requirePermissionIf } from '../../../server/access/permissions';
import { readFields } from '../../../server/http/body';
import { areaRouter } from '../../../server/http/router';
import type { Family } from '../family';
import { outsideRole } from '../gate/access';

/** What the two back-office pages of an online till save, once a manager has opened them. */
const routes = areaRouter();
const managerAtTill = requirePermissionIf(req => req.caller.role === 'till', 'settings.manage');

routes.put('/business-settings/customer-display', managerAtTill);

// A till says where a department prints; the rest of a category is the owner's.
routes.put('/categories/:id', managerAtTill, (req, _res, next) => {
  const changesMore = Object.keys(readFields(req.body)).some(field => field !== 'printers');
  if (req.caller.role === 'till' && changesMore) throw outsideRole();
  next();
});

export const family: Family = {
  routes,
  access: { till: 'PUT /business-settings/customer-display /categories/:id' },
};
