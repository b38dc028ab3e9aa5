import { type AdminPages, page } from '../app/pages/page';

export const pages: AdminPages = {
  settings: page(() => import('./business/BusinessSettingsPage'), 'BusinessSettingsPage'),
  'device-profiles': page(() => import('./profiles/DeviceProfilesPage'), 'DeviceProfilesPage'),
  backup: page(() => import('./backup/BackupPage'), 'BackupPage'),
};
