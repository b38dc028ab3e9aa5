import { parentPort, workerData } from 'node:worker_threads';
import Database from 'better-sqlite3';
import type { SqlValue } from '../db/contract';
import { codeOf } from '../db/damage';

export type ReaderQuestion =
  { kind: 'get' | 'all'; sql: string; params: SqlValue[] } | { kind: 'begin' | 'end' };
export type ReaderReply = { id: number; result?: unknown; error?: string; code?: string };

const connection = new Database(workerData as string, { readonly: true });
connection.pragma('temp_store = MEMORY');
const statements = new Map<string, Database.Statement>();

parentPort!.on('message', ({ id, ...question }: ReaderQuestion & { id: number }) => {
  let reply: ReaderReply;
  try {
    reply = { id, result: answer(question as ReaderQuestion) };
  } catch (error) {
    reply = { id, error: (error as Error).message, code: codeOf(error) };
  }
  parentPort!.postMessage(reply);
});

function answer(question: ReaderQuestion): unknown {
  switch (question.kind) {
    case 'begin':
      return void connection.exec('BEGIN');
    case 'end':
      return void connection.exec('COMMIT');
    default:
      return prepared(question.sql)[question.kind](...question.params.map(value => value ?? null));
  }
}

function prepared(sql: string): Database.Statement {
  const statement = statements.get(sql) ?? connection.prepare(sql);
  statements.set(sql, statement);
  return statement;
}
