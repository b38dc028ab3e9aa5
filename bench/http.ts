import { Agent, request } from 'node:http';

export type Ask = (method: 'GET' | 'POST', path: string, body?: string) => Promise<string>;

/** Asks as a till does, over connections that stay open. A refusal is an error: it would be quicker than an answer. */
export function tillOf(port: number): Ask {
  const agent = new Agent({ keepAlive: true });
  return (method, path, body) =>
    new Promise((resolve, reject) => {
      const headers = body === undefined ? {} : { 'content-type': 'application/json' };
      const sent = request({ host: '127.0.0.1', port, agent, method, path, headers }, answer => {
        let text = '';
        answer.setEncoding('utf8').on('data', chunk => {
          text += chunk;
        });
        answer.on('end', () => {
          if (answer.statusCode! < 300) resolve(text);
          else reject(new Error(`${method} ${path}: ${answer.statusCode} ${text}`));
        });
      });
      sent.on('error', reject);
      sent.end(body);
    });
}
