import type { PermissionKey, Permissions } from './access';

/**
 * Whether a till screen may offer an action to the person who is signed in. An action without a value of its own
 * follows `pos.approve`.
 */
export function hasPermission(permissions: Permissions | null | undefined, key: PermissionKey): boolean {
  return Boolean(permissions?.[key] ?? permissions?.['pos.approve']);
}
