import type { RouteObject } from 'react-router';

const addresses = new Set<string>();

/** Called by the route table with its pages. */
export function knowPages(pages: RouteObject[], parent = ''): void {
  for (const { path, children = [] } of pages) {
    if (!path || path === '*') continue;
    const address = `${parent}/${path}`.replace('//', '/').replace('/*', '');
    addresses.add(address);
    knowPages(children, address);
  }
}

/** Whether an address shows anything: a button that leads nowhere is not shown. */
export const hasPage = (address: string): boolean => addresses.has(address);
