import type { Response } from 'express';

/**
 * Answers like `res.json`, without the digest by which a browser recognises an answer it has had before: no two
 * sales have the same one, and it takes as long as reading the shop's settings.
 */
export function sendJson<Reply>(res: Response<Reply>, status: number, body: NoInfer<Reply>): void {
  const text = JSON.stringify(body);
  res.writeHead(status, {
    'Content-Type': 'application/json; charset=utf-8',
    'Content-Length': Buffer.byteLength(text),
  });
  res.end(text);
}
