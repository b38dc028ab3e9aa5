import { connect } from 'node:net';

export type Ask = (method: 'GET' | 'POST', path: string, body?: string) => Promise<string>;

const END_OF_HEAD = '\r\n\r\n';

/**
 * A till's connection, which stays open. It asks one thing after the other and does next to nothing itself, so
 * that the time until the answer is the server's. A refusal is an error: it would be quicker than an answer.
 */
export function tillOf(port: number, headers = ''): Ask {
  const socket = connect(port, '127.0.0.1').setNoDelay();
  let waiting: { resolve(body: string): void; reject(error: Error): void };
  let received = Buffer.alloc(0);
  socket.on('error', error => waiting?.reject(error));
  socket.on('data', chunk => {
    received = received.length === 0 ? chunk : Buffer.concat([received, chunk]);
    const bodyAt = received.indexOf(END_OF_HEAD) + END_OF_HEAD.length;
    if (bodyAt < END_OF_HEAD.length) return;
    const head = received.toString('latin1', 0, bodyAt);
    const length = Number(/content-length: (\d+)/i.exec(head)?.[1]);
    if (received.length < bodyAt + length) return;
    const body = received.toString('utf8', bodyAt);
    received = Buffer.alloc(0);
    if (/^HTTP\/1.1 2/.test(head)) waiting.resolve(body);
    else waiting.reject(new Error(`${head}${body}`));
  });
  return (method, path, body = '') =>
    new Promise((resolve, reject) => {
      waiting = { resolve, reject };
      const type = body === '' ? '' : 'Content-Type: application/json\r\n';
      const length = `Content-Length: ${Buffer.byteLength(body)}`;
      socket.write(
        `${method} ${path} HTTP/1.1\r\nHost: localhost\r\n${headers}${type}${length}${END_OF_HEAD}${body}`,
      );
    });
}
