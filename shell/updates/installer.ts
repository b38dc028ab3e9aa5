import { spawn } from 'node:child_process';
import { once } from 'node:events';

/** Installs without a question and starts the new version. The program has to quit for it. */
export async function startInstaller(path: string): Promise<void> {
  const installer = spawn(path, ['--updated', '/S', '--force-run'], { detached: true, stdio: 'ignore' });
  await once(installer, 'spawn');
  installer.unref();
}
