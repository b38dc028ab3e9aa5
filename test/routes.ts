import type { Express, Router } from 'express';
import type { Client } from './client';

type Listed = { path: string | RegExp; methods?: string[]; router?: Router };

function routesUnder(router: Router, mount = ''): string[] {
  const listed = (router as Router & { listRoutes(): Listed[] }).listRoutes();
  return listed.flatMap(({ path, methods = [], router }) => {
    const full = path === '/' ? mount : `${mount}${path}`;
    if (router) return routesUnder(router, full);
    const named = methods.filter(method => method !== 'HEAD');
    return named.map(method => `${method} ${full.replace(/:\w+/g, ':id')}`);
  });
}

/** Every route of an app under `/api`, as "GET /orders/:id"; parameters are all called `:id`. */
export const routesOf = (app: Express): string[] =>
  [...new Set(routesUnder(app.router))]
    .filter(route => route.includes(' /api/'))
    .map(route => route.replace(' /api', ' '));

/** Asks a route, with one id for all its parameters. */
export function ask(client: Client, route: string, id: string, query = '', body?: unknown) {
  const [method, path] = route.split(' ') as [string, string];
  const address = `/api${path.replaceAll(':id', id)}${query}`;
  return method === 'GET' ? client.get(address) : client[method.toLowerCase() as 'post'](address, body);
}
