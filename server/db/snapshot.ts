import { startThread } from '../threads';
import type { ReaderQuestion, ReaderReply } from '../threads/reader';
import { assertDriverShape, type Driver, type SqlParams, valuesOf } from './contract';

/** A read-only connection in a thread of its own. */
type Reader = { ask(question: ReaderQuestion): Promise<unknown>; lost: boolean };

const MOST_READERS = 3;

/** Snapshots of the shop's file, each read by a connection in another thread. */
export function snapshotsOf(file: string): Driver['snapshot'] {
  const idle: Reader[] = [];
  const waiting: ((reader: Reader) => void)[] = [];
  let busy = 0;

  async function takeReader(): Promise<Reader> {
    if (busy >= MOST_READERS) return new Promise(resolve => waiting.push(resolve));
    busy++;
    return usable(idle.pop());
  }

  function giveBack(reader: Reader): void {
    const next = waiting.shift();
    if (next) {
      next(usable(reader));
      return;
    }
    busy--;
    idle.push(reader);
  }

  const usable = (reader?: Reader) => (reader && !reader.lost ? reader : startReader(file));

  return async read => {
    const reader = await takeReader();
    try {
      await reader.ask({ kind: 'begin' });
      try {
        return await read(snapshotDriver(reader));
      } finally {
        await reader.ask({ kind: 'end' });
      }
    } finally {
      giveBack(reader);
    }
  };
}

function snapshotDriver(reader: Reader): Driver {
  const refuse = async () => {
    throw new Error('[db] a snapshot is for reading only');
  };
  const ask = (kind: 'get' | 'all', sql: string, params: SqlParams) =>
    reader.ask({ kind, sql, params: valuesOf(params) });
  return assertDriverShape(
    {
      get: <Row>(sql: string, ...params: SqlParams) => ask('get', sql, params) as Promise<Row | undefined>,
      all: <Row>(sql: string, ...params: SqlParams) => ask('all', sql, params) as Promise<Row[]>,
      run: refuse,
      exec: refuse,
      seqLock: refuse,
      transaction: refuse,
      exclusive: async work => work(),
      withTenant: async (_business, work) => work(),
    },
    'snapshot',
  );
}

function startReader(file: string): Reader {
  const worker = startThread('reader', file);
  const answers = new Map<number, { resolve(result: unknown): void; reject(error: Error): void }>();
  let asked = 0;
  // Reports never keep the shop's process alive.
  worker.unref();

  const reader: Reader = {
    lost: false,
    ask: question =>
      new Promise((resolve, reject) => {
        if (reader.lost) return reject(new Error('[db] the reading thread has ended'));
        const id = ++asked;
        answers.set(id, { resolve, reject });
        worker.postMessage({ ...question, id });
      }),
  };

  function lose(error: Error) {
    if (reader.lost) return;
    reader.lost = true;
    for (const { reject } of answers.values()) reject(error);
    answers.clear();
  }

  worker.on('message', ({ id, result, error, code }: ReaderReply) => {
    const answer = answers.get(id);
    answers.delete(id);
    if (error === undefined) answer?.resolve(result);
    else answer?.reject(Object.assign(new Error(error), { code }));
  });
  worker.on('error', lose);
  worker.on('exit', () => lose(new Error('[db] the reading thread has ended')));
  return reader;
}
