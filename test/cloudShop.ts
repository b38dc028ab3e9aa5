import { randomUUID } from 'node:crypto';
import type { SqlValue } from '../server/db/contract';
import type { PgDriver } from '../server/db/postgres/driver';
import type { MemberRole } from '../shared/web/memberRoutes';
import type { Business } from '../standins/cloud/businesses';
import { type Client, counterClient, type Reply } from './client';
import type { TestShop } from './shop';

/** A browser that is signed in. Its cookie stays as it is: for another branch, sign in again. */
export type SignedIn = Client & { cookie: string };

export type CloudShop = TestShop &
  SignedIn &
  Business & {
    /** Without a branch, in the view of all locations. */
    signIn(role?: MemberRole, branch?: string): Promise<SignedIn>;
    /** A desktop or thin till with its bearer token. */
    linkDevice(device?: Device): Promise<Client & { token: string; deviceId: string }>;
    /** An online till's page. */
    linkTill(device?: Device): Promise<SignedIn & { deviceId: string }>;
    disableDevice(id: string): Promise<unknown>;
    /** The handle as another location sees it; empty for all of them. */
    dbAt(branch: string): TestShop['db'];
  };

type Device = { device_id?: string; branch_id?: string; device_type?: string; device_name?: string };
type Cloud = { port: number; folder: string; db: PgDriver; switches: Client };

/** The body of an answer that must be a success. */
export async function bodyOf(answer: Promise<Reply>): Promise<Reply['body']> {
  const { status, body } = await answer;
  if (status >= 300) throw new Error(`Refused with ${status}: ${JSON.stringify(body)}`);
  return body;
}

/** The browser that got this answer, with the cookie that it set. */
export async function withCookieOf(port: number, answer: Promise<Reply>): Promise<SignedIn> {
  await bodyOf(answer);
  const cookie = (await answer).headers['set-cookie']![0]!.split(';')[0]!;
  return { ...counterClient(port).with({ cookie }), cookie };
}

export async function cloudShop(
  { port, folder, db, switches }: Cloud,
  business: Business,
): Promise<CloudShop> {
  const anyone = counterClient(port);
  const business_id = business.id;

  async function signIn(role: MemberRole = 'owner', location_id = '') {
    const member = await withCookieOf(
      port,
      anyone.post('/api/web/login', { ...business.logins[role], business_id }),
    );
    return location_id
      ? withCookieOf(port, member.post('/api/web/switch-location', { location_id }))
      : member;
  }

  async function linkDevice(device: Device = {}) {
    const link = {
      device_id: randomUUID(),
      branch_id: business.branches[0],
      device_type: 'desktop',
      ...device,
    };
    const { token } = await bodyOf(
      anyone.post('/api/web/device-bootstrap', { ...business.logins.owner, business_id, ...link }),
    );
    return { ...anyone.with({ authorization: `Bearer ${token}` }), token, deviceId: link.device_id };
  }

  function dbAt(branchId: string): TestShop['db'] {
    const scoped = <T>(work: () => Promise<T>) => db.withTenant(business_id, work, { branchId });
    const refuse = () =>
      Promise.reject(new Error('Each statement has a scope of its own here: use cloud.db.withTenant.'));
    return {
      get: (sql, ...params) => scoped(() => db.get(sql, ...params)),
      all: (sql, ...params) => scoped(() => db.all(sql, ...params)),
      run: (sql, ...params) => scoped(() => db.run(sql, ...params)),
      exec: sql => scoped(() => db.exec(sql)),
      transaction: refuse,
      exclusive: refuse,
      withTenant: refuse,
      close: async () => {},
    };
  }

  const here = dbAt(business.branches[0]!);
  return {
    ...business,
    ...(await signIn('owner', business.branches[0])),
    port,
    folder,
    network: anyone,
    db: here,
    rows: (table, where = '1 = 1', ...params: SqlValue[]) =>
      here.all(`SELECT * FROM ${table} WHERE ${where}`, ...params),
    close: async () => {},
    signIn,
    linkDevice,
    async linkTill(till) {
      const device = await linkDevice({ device_type: 'online_till', ...till });
      return {
        ...(await withCookieOf(port, device.post('/api/web/device-session', {}))),
        deviceId: device.deviceId,
      };
    },
    disableDevice: id =>
      bodyOf(switches.put(`/standin/businesses/${business_id}/devices/${id}`, { disabled: true })),
    dbAt,
  };
}
