import pg from 'pg';
import { hashCode } from '../../../server/access/secrets';
import { databaseUrl } from './server';

/** The shop's code connects as this role, which is no superuser: the row policies hold for it. */
export const shopUrl = (folder: string): string => databaseUrl(folder, 'shop', 'cloud');

const GRANTS = `GRANT SELECT, INSERT, UPDATE, DELETE ON ALL TABLES IN SCHEMA public TO shop;
                GRANT USAGE ON ALL SEQUENCES IN SCHEMA public TO shop`;

/** Makes the database have this schema. One that was made from another is thrown away. */
export async function prepareDatabase(folder: string, schema: string): Promise<void> {
  const digest = hashCode(schema);
  await asOwner(folder, 'postgres', async server => {
    const { rows } = await server.query(
      "SELECT shobj_description(oid, 'pg_database') AS digest FROM pg_database WHERE datname = 'cloud'",
    );
    if (rows[0]?.digest === digest) return;
    if (rows[0]) console.log('[Cloud] The schema has changed: starting afresh.');
    await server.query('DROP DATABASE IF EXISTS cloud');
    await server.query('DROP ROLE IF EXISTS shop; CREATE ROLE shop LOGIN');
    await server.query('CREATE DATABASE cloud');
    await asOwner(folder, 'cloud', database => database.query(`${schema};\n${GRANTS}`));
    await server.query(`COMMENT ON DATABASE cloud IS '${digest}'`);
  });
}

async function asOwner(folder: string, database: string, work: (client: pg.Client) => Promise<unknown>) {
  const client = new pg.Client(databaseUrl(folder, 'postgres', database));
  await client.connect();
  try {
    await work(client);
  } finally {
    await client.end();
  }
}
