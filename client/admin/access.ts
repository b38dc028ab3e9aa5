import type { PermissionKey, Permissions } from '../../shared/access';

/** Each of these rights opens some page of the back office. */
const ADMIN_PERMISSIONS: PermissionKey[] = [
  'reports.financial',
  'products.manage',
  'inventory.manage',
  'settings.manage',
  'expenses.manage',
  'suppliers.manage',
  'employees.manage',
];

/** Whether someone may enter without the manager PIN. A thin till has only pages about its devices. */
export function hasAdminPermission(permissions: Permissions | undefined, isThin: boolean): boolean {
  const keys = isThin ? (['settings.manage'] as const) : ADMIN_PERMISSIONS;
  return keys.some(key => permissions?.[key] === true);
}
