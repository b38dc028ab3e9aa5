import type { RequestHandler } from 'express';

/** Lets pages of known origins read our answers; any other request is served without that leave. */
export const allowOrigins =
  (knowsOrigin: (origin: string) => boolean): RequestHandler =>
  (req, res, next) => {
    const { origin } = req.headers;
    res.vary('Origin');
    const known = origin !== undefined && knowsOrigin(origin);
    if (known) res.set('Access-Control-Allow-Origin', origin);
    if (req.method !== 'OPTIONS') return next();

    if (known) {
      res.set('Access-Control-Allow-Methods', 'GET,HEAD,PUT,PATCH,POST,DELETE');
      const asked = req.headers['access-control-request-headers'];
      if (asked) res.set('Access-Control-Allow-Headers', asked);
    }
    res.status(204).end();
  };
