import { type AdminPages, page } from '../app/pages/page';

export const pages: AdminPages = {
  learn: page(() => import('./LearnHome'), 'LearnHome'),
  'learn/:episode': page(() => import('./EpisodePage'), 'EpisodePage'),
};
