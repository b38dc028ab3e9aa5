import type { AdminPages } from '../app/page';

export const pages: AdminPages = {};
