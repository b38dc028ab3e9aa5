import { Navigate, type RouteObject, useRoutes } from 'react-router';
import { AdminLayout } from '../admin/AdminLayout';
import { knowPages } from '../app/pages/addresses';
import type { AdminPages } from '../app/pages/page';

const areas = import.meta.glob<AdminPages>('../*/pages.{ts,tsx}', { eager: true, import: 'pages' });

const pages: RouteObject[] = Object.values(areas)
  .flatMap(Object.entries)
  .map(([path, Component]) => ({ path, Component, caseSensitive: true }));
knowPages(pages, '/admin');

const routes: RouteObject[] = [
  {
    Component: AdminLayout,
    // A mistyped or former address leads to the first page.
    children: [...pages, { path: '*', element: <Navigate to="/admin" replace /> }],
  },
];

/** The frame with the pages of all areas. Each page's own code comes when it is opened. */
export function BackOffice() {
  return useRoutes(routes);
}
