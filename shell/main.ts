import { dirname } from 'node:path';
import '../server/brokenLog';
import { startApp } from './startApp';

const { createPlatform } = await (process.versions.electron
  ? import('./platform/electron')
  : import('./platform/chromium'));
const platform = createPlatform();

// Not awaited: Electron only gets ready once this module has run to its end.
startApp(platform, dirname(import.meta.dirname)).catch(error => {
  console.error('[Shell] The program did not start:', error);
  platform.exit(1);
});
