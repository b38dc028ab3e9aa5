import { type AdminPages, page } from '../app/pages/page';

const adjustments = page(() => import('./adjustments/StockAdjustments'), 'StockAdjustments');
const stockMatrix = page(() => import('./matrix/StockMatrix'), 'StockMatrix');
const stockTransfers = page(() => import('./transfers/StockTransfers'), 'StockTransfers');

export const pages: AdminPages = {
  'stock-matrix': stockMatrix,
  'reports/inventory/stock-matrix': stockMatrix,
  'stock-transfers': stockTransfers,
  'reports/inventory/transfers': stockTransfers,
  'stock-adjustments': adjustments,
  'reports/inventory/adjustments': adjustments,
  'reports/inventory/shrinkage': page(() => import('./adjustments/ShrinkageReport'), 'ShrinkageReport'),
  audit: page(() => import('./audit/AuditLog'), 'AuditLog'),
  'reports/staff/payroll': page(() => import('./payroll/StaffPayroll'), 'StaffPayroll'),
  'branch-prices': page(() => import('./prices/BranchPricing'), 'BranchPricing'),
  team: page(() => import('./team/TeamManager'), 'TeamManager'),
  branches: page(() => import('./locations/LocationsManager'), 'LocationsManager'),
  alerts: page(() => import('./alerts/AlertsSettings'), 'AlertsSettings'),
  ai: page(() => import('./assistant/AiAssistant'), 'AiAssistant'),
};
