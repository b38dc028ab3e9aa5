import type { RequestHandler } from 'express';

/** The development server, this machine's own pages, and the web view of the waiters' tablet app. */
const ORIGINS = new Set([
  'http://localhost:5173',
  'http://localhost:3000',
  'http://localhost:3001',
  'http://127.0.0.1:5173',
  'http://127.0.0.1:3000',
  'http://127.0.0.1:3001',
  'https://localhost',
  'http://localhost',
  'capacitor://localhost',
]);

/** Lets pages of known origins read our answers; any other request is served without that leave. */
export const allowKnownOrigins: RequestHandler = (req, res, next) => {
  const { origin } = req.headers;
  res.vary('Origin');
  const known = origin !== undefined && ORIGINS.has(origin);
  if (known) res.set('Access-Control-Allow-Origin', origin);
  if (req.method !== 'OPTIONS') return next();

  if (known) {
    res.set('Access-Control-Allow-Methods', 'GET,HEAD,PUT,PATCH,POST,DELETE');
    const asked = req.headers['access-control-request-headers'];
    if (asked) res.set('Access-Control-Allow-Headers', asked);
  }
  res.status(204).end();
};
