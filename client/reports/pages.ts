import { type AdminPages, page } from '../app/page';

export const pages: AdminPages = {
  'reports/time/peak': page(() => import('./time/PeakHoursPage'), 'PeakHoursPage'),
};
