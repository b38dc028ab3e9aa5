/** What travels as `?`. Flags are bound as 1 and 0, JSON as text. */
export type SqlValue = string | number | bigint | Uint8Array | null | undefined;

/** One list of values, or the values one after another. */
export type SqlParams = SqlValue[] | [SqlValue[]];

export type Written = { changes: number; lastID: number };

/** What a branch does otherwise than its business. */
export type BranchOverride = {
  id: string;
  tax_mode: string | null;
  tax_rate_override: number | null;
  service_mode: string | null;
  service_rate_override: number | null;
};

export type TransferVerdict = { ok: boolean; error?: string; [detail: string]: unknown };

/** Only the hosted, multi-branch server has these; callers test for them first. */
export type BranchHooks = {
  inventoryBranchJoin(inventoryAlias: string, documentAlias: string): Promise<string>;
  branchCatalogScope(): Promise<{ join: string; select: string; where: string } | null>;
  branchSettingsOverlay(): Promise<BranchOverride | null>;
  branchTaxOverrides(): Promise<Map<string, BranchOverride>>;
  invalidateBranchTaxCache(businessId?: string | number): void;
  fanOutInventoryItem(inventoryId: string): Promise<void>;
  seedBranchInventory(branchId: string): Promise<number>;
  propagateInventoryItem(inventoryId: string): Promise<void>;
  stockMatrixRows(): Promise<
    | {
        id: string;
        name: string;
        quantity: number;
        avg_cost: number;
        min_level: number | null;
        par_level: number | null;
      }[]
    | null
  >;
  transferShip(id: string, actor?: string): Promise<TransferVerdict | null>;
  /** Without lines everything outstanding is received; with an empty list, nothing. */
  transferReceive(id: string, lines?: object[] | null, actor?: string): Promise<TransferVerdict | null>;
  transferCloseVariance(id: string, note?: string, actor?: string): Promise<TransferVerdict | null>;
  transferCancel(id: string, actor?: string): Promise<TransferVerdict | null>;
  ensureTransitBranch(): Promise<string | null>;
};

/** `light` is the lane of the screens' polls. Without a branch, the business's only selling one is taken. */
export type TenantOptions = { pool?: 'light' | 'money'; branchId?: string | null };

/** Blobs that can be made again at any time, each valid for one state of what it was made from. */
export type PackStore = {
  holds(key: string, validFor: string): boolean;
  read(key: string, validFor: string): Uint8Array | undefined;
  /** Whether it was kept. */
  write(key: string, validFor: string, pack: Uint8Array): boolean;
};

/** The one door to the database, the same on every engine. */
export interface Driver extends Partial<BranchHooks> {
  get<Row>(sql: string, ...params: SqlParams): Promise<Row | undefined>;
  all<Row>(sql: string, ...params: SqlParams): Promise<Row[]>;
  run(sql: string, ...params: SqlParams): Promise<Written>;
  exec(sql: string): Promise<void>;
  exclusive<T>(work: () => Promise<T> | T): Promise<T>;
  transaction<T>(work: () => Promise<T> | T): Promise<T>;
  withTenant<T>(businessId: string | number, work: () => Promise<T> | T, options?: TenantOptions): Promise<T>;

  /** What was read of a topic since it last changed; only the shop's own file is watched. See `kept.ts`. */
  kept?(topic: string): Map<string, unknown> | undefined;

  /** A transaction whose commit does not wait for the disk. See `inLightTransaction`. */
  lightTransaction?<T>(work: () => Promise<T> | T): Promise<T>;

  /** Reads on one snapshot, away from the selling thread. Without it, reading goes through the handle. */
  snapshot?<T>(read: (db: Driver) => Promise<T>): Promise<T>;

  /**
   * Holds a name until the transaction ends, in this branch or in all of the business. Only PostgreSQL needs it: the
   * shop's file has one writer anyway.
   */
  seqLock?(name: string, reach?: 'branch' | 'business'): Promise<void>;

  /** Only the handle of the report thread has it. See `sales/walk.ts`. */
  packs?: PackStore;
}

const DRIVER_METHODS = Object.freeze([
  'get',
  'all',
  'run',
  'exec',
  'exclusive',
  'transaction',
  'withTenant',
] as const);

/** A driver that lacks an operation fails when it is built, not when a cashier first needs it. */
export function assertDriverShape(driver: Partial<Driver>, backendName: string): Driver {
  const missing = DRIVER_METHODS.filter(method => typeof driver[method] !== 'function');
  if (missing.length > 0) {
    throw new Error(
      `[db] ${backendName} driver is missing method(s): ${missing.join(', ')} — every driver must implement the full contract (server/db/contract).`,
    );
  }
  return driver as Driver;
}

/**
 * The one way to make several writes happen together or not at all. A route opens it; what the route
 * calls takes `db` and works inside. Keep network, files and timers out of it: everyone else waits. PostgreSQL may give
 * up a transaction that waits in a ring with others; then `work` runs again from its beginning.
 */
export function inTransaction<T>(db: Driver, work: () => Promise<T> | T): Promise<T> {
  return db.transaction(work);
}

/**
 * The same for what is neither money nor stock. Its commit survives a killed process, but it reaches the disk only
 * with the next ordinary one: a power cut before that may lose it.
 */
export function inLightTransaction<T>(db: Driver, work: () => Promise<T> | T): Promise<T> {
  return db.lightTransaction ? db.lightTransaction(work) : db.transaction(work);
}

/**
 * Inside a transaction: all of these writes, or none of them, and the transaction goes on. Gives the error when it
 * is none.
 */
export async function behindSavepoint(db: Driver, write: () => Promise<unknown>): Promise<Error | undefined> {
  await db.exec('SAVEPOINT attempt');
  try {
    await write();
  } catch (error) {
    await db.exec('ROLLBACK TO attempt; RELEASE attempt').catch(() => {
      // After a full disk SQLite has taken back the whole transaction, and the savepoint with it.
      throw error;
    });
    return error as Error;
  }
  await db.exec('RELEASE attempt');
}

/** A statement named a table or column that this database lacks, as either engine says it. */
export const isMissingFromSchema = (error: unknown): boolean =>
  /no such (column|table)|(column|relation) .+ does not exist/.test((error as Error).message);

/** For `catch`: an old file without the table or column has none of it; every other failure stays one. */
export const whereMissing =
  <Nothing>(nothing: Nothing) =>
  (error: unknown): Nothing => {
    if (isMissingFromSchema(error)) return nothing;
    throw error;
  };

const knownColumns = new Map<string, boolean>();

/** Whether a column exists here; some live only on the hosted, multi-branch schema. Fixed names only. */
export async function hasColumn(db: Driver, table: string, column: string): Promise<boolean> {
  const key = `${table}.${column}`;
  const known = knownColumns.get(key);
  if (known !== undefined) return known;
  const exists = await db.all(`SELECT ${column} FROM ${table} WHERE 1 = 0`).then(
    () => true,
    (error: Error) => {
      if (isMissingFromSchema(error)) return false;
      throw error;
    },
  );
  knownColumns.set(key, exists);
  return exists;
}

/** What a join from a document to `inventory` adds where each branch has its own row of an item. */
export async function invJoin(db: Driver, inventoryAlias: string, documentAlias: string): Promise<string> {
  return db.inventoryBranchJoin?.(inventoryAlias, documentAlias) ?? '';
}
