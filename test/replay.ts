import type { AddressInfo } from 'node:net';
import express from 'express';
import { onTestFinished } from 'vitest';
import { type Client, counterClient, type Reply } from './client';
import { openTestShop, type TestShop } from './shop';

// biome-ignore lint/suspicious/noExplicitAny: envelopes carry what their action was given
type Envelope = { kind: string; order_id: string | null; payload: any };

/** How the hosted server does again what a till has done. */
const actions: Record<string, (cloud: Client, envelope: Envelope) => Promise<Reply>> = {
  shift_open: (cloud, { payload }) => cloud.post('/api/shifts/open', payload),
  cash_move: (cloud, { payload }) => cloud.post('/api/cash-movements', payload),
  customer_payment: (cloud, { payload }) =>
    cloud.post(`/api/customers/${payload.customer_id}/payments`, payload),
  sale: (cloud, { payload }) => cloud.post('/api/orders', payload),
  void: (cloud, { order_id, payload }) =>
    payload.mode === 'cancel'
      ? cloud.delete(`/api/orders/${order_id}?reason=${encodeURIComponent(payload.cancel_reason)}`)
      : cloud.delete(`/api/orders/${order_id}?paired=1`),
  return: (cloud, { order_id, payload }) => cloud.post(`/api/orders/${order_id}/return`, payload),
  order_payment: (cloud, { order_id, payload }) => cloud.post(`/api/orders/${order_id}/payments`, payload),
  settle: (cloud, { order_id, payload }) => cloud.post(`/api/orders/${order_id}/settle`, payload),
};

/** The hosted server with a shop's file of the morning, after everything that the till has reported since. */
export async function openCloudCopy(folder: string, envelopes: Envelope[]): Promise<TestShop> {
  const cloud = await openTestShop({ folder });
  const { createDesktopApp } = await import('../server/desktop');
  const hosted = express();
  hosted.use((req, _res, next) => {
    req.ownerSession = { uid: 'device:till', permissions: ['admin'] };
    next();
  });
  hosted.use(createDesktopApp());
  const server = hosted.listen(0, '127.0.0.1');
  await new Promise(resolve => server.once('listening', resolve));
  onTestFinished(() => void server.close());

  const client = counterClient((server.address() as AddressInfo).port);
  for (const envelope of envelopes) {
    const { status, body } = await actions[envelope.kind]!(client, envelope);
    if (status >= 300) throw new Error(`The cloud refused ${envelope.kind}: ${JSON.stringify(body)}`);
  }
  return cloud;
}
