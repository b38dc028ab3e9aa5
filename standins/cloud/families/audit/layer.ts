import type { Request, RequestHandler } from 'express';
import { employeeOf } from '../../../../server/access/sessions';
import { readFields, readText } from '../../../../server/http/body';
import { areaRouter } from '../../../../server/http/router';
import { replayInstant } from '../../../../server/shifts/scope';
import { beforeAnswering } from '../../gate/beforeAnswering';
import type { Fields } from '../sync/copy';
import { AUDITED } from './actions';
import { type Actor, writeAudit } from './log';
import type { Watch } from './watch';

async function actorOf(req: Request): Promise<Actor> {
  const { id, name, role, pass } = req.caller;
  if (pass.kind === 'member') return { actor_kind: 'owner', actor_id: id, actor_name: name };
  const body = readFields(req.body);
  const named = readText(body.by_name || body.cancelled_by || body.closed_by_name || body.cashier_name, 80);
  // A replay passes every gate as the owner, so only its envelope knows who stood at the till.
  const signedIn = role === 'sync' ? undefined : (req.waiter ?? (await employeeOf(req)) ?? req.employee);
  return {
    actor_kind: 'device',
    actor_id: id,
    actor_name: signedIn?.name || named || null,
    device_name: name || null,
  };
}

const noting =
  (watch: Watch): RequestHandler =>
  async (req, res, next) => {
    const tell = await watch({ req, id: readText(req.params.id), body: readFields(req.body) });
    const log = async (reply: Fields) => {
      const entries = reply.duplicate ? [] : [(await tell(reply)) || []].flat();
      if (entries.length === 0) return;
      const actor = await actorOf(req);
      for (const entry of entries) await writeAudit(entry, actor, replayInstant(req) || undefined);
    };
    // The action is committed, so its answer must not turn into a failure.
    beforeAnswering(res, reply =>
      log(reply).catch(error => console.error('[Cloud] an action was not logged:', error.message)),
    );
    next();
  };

/** Stands before all routes, behind the gate and in a replay. */
export const auditLayer = areaRouter();

for (const [route, watch] of Object.entries(AUDITED)) {
  const [method, path] = route.split(' ') as ['post' | 'put' | 'patch' | 'delete', string];
  auditLayer[method](path, noting(watch));
}
