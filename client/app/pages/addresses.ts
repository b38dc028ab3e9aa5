import { matchPath, type RouteObject } from 'react-router';

const patterns = new Set<string>();

/** Called by a route table with its pages. */
export function knowPages(pages: RouteObject[], parent = ''): void {
  for (const { path, children = [] } of pages) {
    if (!path) knowPages(children, parent);
    if (path === '') patterns.add(parent);
    if (path && path !== '*') patterns.add(`${parent}/${path}`.replace('//', '/').replace('/*', ''));
  }
}

/** Whether an address shows anything: a button that leads nowhere is not shown. */
export const hasPage = (address: string): boolean =>
  patterns.has(address) ||
  [...patterns].some(pattern => pattern.includes(':') && matchPath(pattern, address));
