import { appendFileSync, mkdirSync, readdirSync, readFileSync } from 'node:fs';
import { join, relative } from 'node:path';
import type { Driver, SqlValue } from '../../server/db/contract';

/** A statement, and the place that issued it: file, line and column. */
export type Issued = { sql: string; line: string };

const root = join(import.meta.dirname, '../..');
const folder = join(root, '.cache/sql');
const seen = new Set<string>();

/**
 * Notes what the shop's code asks of this handle, for the check that runs when all tests are through. What a
 * test writes or looks up by itself is its own affair.
 */
export function recordStatements(db: Driver): void {
  const { snapshot } = db;
  if (snapshot) {
    db.snapshot = read =>
      snapshot(reader => {
        recordStatements(reader);
        return read(reader);
      });
  }
  for (const method of ['get', 'all', 'run'] as const) {
    const issue = db[method] as (sql: string, ...params: SqlValue[]) => Promise<unknown>;
    const recorded: typeof issue = (sql, ...params) => {
      const answer = issue(sql, ...params);
      if (!seen.has(sql)) {
        seen.add(sql);
        const line = issuingLine();
        // A statement that fails here was a probe, or the test's subject.
        if (line) answer.then(() => keep({ sql, line })).catch(() => {});
      }
      return answer;
    };
    Object.assign(db, { [method]: recorded });
  }
}

/** Where the statement comes from; nothing when that is a test. `allByIds` only passes on what its caller asks. */
function issuingLine(): string | undefined {
  const callers = new Error().stack?.split('\n').slice(3);
  const caller = callers?.find(frame => !frame.includes(' allByIds '));
  const [, file, line] = /([^( ]+\.tsx?):(\d+:\d+)\)?$/.exec(caller ?? '') ?? [];
  if (!file) return undefined;
  const path = relative(root, file.replace(/^file:\/\//, ''));
  return /^test\/|\.test\.tsx?$/.test(path) ? undefined : `${path}:${line}`;
}

function keep(issued: Issued): void {
  mkdirSync(folder, { recursive: true });
  // Tests run in several processes at once; with a file each they never meet.
  appendFileSync(join(folder, `${process.pid}.jsonl`), `${JSON.stringify(issued)}\n`);
}

/** Every distinct statement that the tests made the shop issue since the cache was emptied. */
export function recordedStatements(): Issued[] {
  mkdirSync(folder, { recursive: true });
  const lines = readdirSync(folder).flatMap(file => readFileSync(join(folder, file), 'utf8').split('\n'));
  const issued = lines.filter(line => line !== '').map(line => JSON.parse(line) as Issued);
  return [...new Map(issued.map(statement => [statement.sql, statement])).values()];
}
