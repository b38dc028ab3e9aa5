import { type AdminPages, page } from '../app/page';

export const pages: AdminPages = {
  'reports/staff/payroll': page(() => import('./payroll/StaffPayroll'), 'StaffPayroll'),
  'branch-prices': page(() => import('./prices/BranchPricing'), 'BranchPricing'),
  team: page(() => import('./team/TeamManager'), 'TeamManager'),
  branches: page(() => import('./locations/LocationsManager'), 'LocationsManager'),
};
