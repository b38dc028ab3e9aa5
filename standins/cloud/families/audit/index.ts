import { readDate, readLimit, readText } from '../../../../server/http/body';
import { httpError } from '../../../../server/http/errors';
import { areaRouter } from '../../../../server/http/router';
import { getFeatures } from '../../../../server/settings/features';
import type { AuditActions } from '../../../../shared/web/audit';
import { db } from '../../database/handle';
import type { Family } from '../../family';
import { LABELS } from './labels';
import { auditTable, readAudit } from './log';

const routes = areaRouter();

routes.get('/web/audit/actions', (_req, res) => {
  res.json({ actions: LABELS } satisfies AuditActions);
});

routes.get('/web/audit', async ({ query }, res) => {
  // The switch locks the page alone. Writing goes on, or switching it off would hide what is done meanwhile.
  if (!(await getFeatures(db)).audit_log)
    throw httpError(403, 'The audit log is switched off for this business.');
  const filter = {
    from: readDate(query.from) ?? '',
    to: readDate(query.to) ?? '',
    before: readDate(query.before) ?? '',
    action: readText(query.action),
    actor_kind: readText(query.actor_kind),
    q: readText(query.q, 200),
  };
  res.json(await readAudit(filter, readLimit(query.limit, 100, 500)));
});

export const family: Family = { tables: [auditTable], routes };
