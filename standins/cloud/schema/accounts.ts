/** What is read before anyone knows the business. No row policy guards these: every statement names its business. */
export const accountsSql = `
  CREATE TABLE businesses (
    id text PRIMARY KEY,
    name text NOT NULL,
    online_till integer NOT NULL DEFAULT 1
  );
  CREATE TABLE accounts (
    id text PRIMARY KEY,
    email text NOT NULL UNIQUE,
    password_digest text NOT NULL
  );
  CREATE TABLE members (
    business_id text NOT NULL REFERENCES businesses,
    account_id text NOT NULL REFERENCES accounts,
    role text NOT NULL,
    created_at timestamptz NOT NULL DEFAULT now(),
    PRIMARY KEY (account_id, business_id)
  );
  CREATE TABLE sessions (
    id text PRIMARY KEY,
    account_id text NOT NULL REFERENCES accounts,
    expires_at timestamptz NOT NULL
  );
  CREATE TABLE devices (
    business_id text NOT NULL REFERENCES businesses,
    id text NOT NULL,
    branch_id text NOT NULL,
    name text NOT NULL,
    type text NOT NULL,
    status text NOT NULL DEFAULT 'active',
    link_id text NOT NULL, -- new at every link, which ends the tokens of the one before
    linked_at timestamptz NOT NULL,
    last_seen_at timestamptz,
    PRIMARY KEY (business_id, id)
  );
  CREATE TABLE ingest_keys (
    digest text PRIMARY KEY,
    business_id text NOT NULL REFERENCES businesses,
    branch_id text NOT NULL,
    pulled_at timestamptz -- when its desktop last asked for what the owner and the guests have sent
  );
  CREATE TABLE sent (
    id integer GENERATED ALWAYS AS IDENTITY PRIMARY KEY,
    business_id text,
    channel text NOT NULL,
    recipient text NOT NULL,
    message text NOT NULL,
    sent_at timestamptz NOT NULL
  );
  CREATE TABLE replies (
    business_id text NOT NULL,
    digest text NOT NULL,
    content text NOT NULL,
    status integer NOT NULL,
    body text NOT NULL,
    PRIMARY KEY (business_id, digest)
  )`;
