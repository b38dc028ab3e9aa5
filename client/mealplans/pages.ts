import { type AdminPages, page } from '../app/pages/page';

const SubscriptionsLayout = page(() => import('./SubscriptionsLayout'), 'SubscriptionsLayout');

export const pages: AdminPages = {
  subscriptions: SubscriptionsLayout,
  'subscriptions/subscribers': SubscriptionsLayout,
  'subscriptions/plans': SubscriptionsLayout,
  'subscriptions/assign': SubscriptionsLayout,
};
