import type { Request, RequestHandler } from 'express';
import { type Driver, dbPromise } from '../../server/db';
import { readFields, readList, readText } from '../../server/http/body';
import { httpError, isHttpError } from '../../server/http/errors';
import { areaRouter } from '../../server/http/router';
import { acceptGuestOrder, rejectGuestOrder, unprintedBillOn } from '../../server/menu/decisions';
import { readInbox } from '../../server/menu/inbox';
import type { SelfOrder, SelfOrderInboxReply, ServiceCall } from '../../shared/guestOrders';
import { type CloudLink, cloud, cloudLink } from '../cloud/link';
import { isKept, keepClaimed } from './claimed';

/* Guests write to the cloud, and there one of all screens wins each decision. The sale is booked here. */

export const guestInboxRoutes = areaRouter();

const EMPTY: SelfOrderInboxReply = {
  orders: [],
  calls: [],
  enabled: false,
  waiter_call_enabled: false,
  home_order_enabled: false,
};

guestInboxRoutes.get('/self-orders/pending', async (_req, res) => {
  const db = await dbPromise;
  const inCloud = await inboxInCloud(db).catch(error => {
    console.error('[self-orders] pull failed (inbox shown empty):', error.message);
  });
  const { orders: kept, shift_open } = await readInbox(db);
  const inbox = inCloud ? { ...inCloud, shift_open } : EMPTY;
  const others = inbox.orders.filter(order => !kept.some(({ id }) => id === order?.id));
  res.json({ ...inbox, orders: [...kept, ...others] } satisfies SelfOrderInboxReply);
});

async function inboxInCloud(db: Driver): Promise<SelfOrderInboxReply | undefined> {
  const link = await cloudLink(db);
  const answer = link && (await cloud(link, 'GET', '/sync/self-orders'));
  if (answer?.status !== 200 || !answer.body) return undefined;
  const fields = readFields(answer.body);
  return {
    orders: readList(fields.orders) as SelfOrder[],
    calls: readList(fields.calls) as ServiceCall[],
    enabled: Boolean(fields.enabled),
    waiter_call_enabled: Boolean(fields.waiter_call_enabled),
    home_order_enabled: Boolean(fields.home_order_enabled),
    alert_seconds: Number(fields.alert_seconds ?? 30),
  };
}

type Decision = { db: Driver; link: CloudLink; req: Request; id: string; cashier_name: string };

const decision =
  (name: string, work: (decision: Decision) => Promise<object | undefined>): RequestHandler =>
  async (req, res) => {
    const db = await dbPromise;
    const link = await cloudLink(db);
    if (!link) throw httpError(400, 'This till is not linked to a Tavlin Web account.');
    const cashier_name = readText(readFields(req.body).cashier_name, 40);
    const reply = await work({ db, link, req, id: String(req.params.id), cashier_name }).catch(error => {
      if (isHttpError(error)) throw error;
      console.error(`[self-orders] ${name} failed:`, error.message);
      throw httpError(500, error.message);
    });
    res.json({ success: true, ...reply });
  };

const alreadyDecided = () => httpError(409, 'This order was already decided somewhere else.');
const refusedByCloud = (body: unknown) =>
  httpError(502, readText(readFields(body).error) || 'The shop cloud did not accept the decision.');

async function decideInCloud({ link, id, cashier_name }: Decision, details: object) {
  const path = `/sync/self-orders/${encodeURIComponent(id)}/decision`;
  const { status, body } = await cloud(link, 'POST', path, { ...details, cashier_name });
  if (status === 409) throw alreadyDecided();
  if (status === 404) throw httpError(404, 'Order not found.');
  if (status !== 200) throw refusedByCloud(body);
  return readFields(body);
}

/** Claim first, then book: the other way round, two screens would bill the guest twice. */
async function accept(decision: Decision) {
  const { db, req, id, cashier_name } = decision;
  if (!(await isKept(db, id))) {
    // A claim cannot be taken back, so what is sure to be refused is not claimed.
    await unprintedBillOn(db, readText(readFields(req.body).table_id));
    const { order } = await decideInCloud(decision, { decision: 'accept' });
    await keepClaimed(db, id, order);
  }
  const { orderId, appended, already } = await acceptGuestOrder(db, req, id, cashier_name);
  if (already) throw alreadyDecided();
  await decideInCloud(decision, { decision: 'accept', order_id: orderId }).catch(error => {
    console.error('[self-orders] could not record the sale id in the cloud:', error.message);
  });
  return { orderId, appended };
}

async function reject(decision: Decision): Promise<undefined> {
  const { db, req, id, cashier_name } = decision;
  const reason = readText(readFields(req.body).reason, 200);
  if (await isKept(db, id)) await rejectGuestOrder(db, id, cashier_name, reason);
  else await decideInCloud(decision, { decision: 'reject', reason });
}

async function close({ link, id, cashier_name }: Decision): Promise<undefined> {
  const path = `/sync/service-calls/${encodeURIComponent(id)}/close`;
  const { status, body } = await cloud(link, 'POST', path, { cashier_name });
  if (status !== 200) throw refusedByCloud(body);
}

guestInboxRoutes.post('/self-orders/:id/accept', decision('accept', accept));
guestInboxRoutes.post('/self-orders/:id/reject', decision('reject', reject));
guestInboxRoutes.post('/service-calls/:id/close', decision('close', close));
