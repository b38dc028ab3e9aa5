import { realpathSync } from 'node:fs';
import { basename, dirname, isAbsolute, join, relative, resolve, sep } from 'node:path';

/** Where the build puts the screens, seen from the folder that `npm start` runs in. */
export const frontEndFolder = (): string => resolve(process.env.FRONT_END || join('dist', 'client'));

/** Whether a file in this folder could be downloaded by every device on the network. */
export function isServedFolder(folder: string): boolean {
  const way = relative(realPathOf(frontEndFolder()), realPathOf(resolve(folder)));
  return way.split(sep)[0] !== '..' && !isAbsolute(way);
}

/** With links followed, as far as the path exists yet. */
function realPathOf(path: string): string {
  try {
    return realpathSync.native(path);
  } catch {
    return dirname(path) === path ? path : join(realPathOf(dirname(path)), basename(path));
  }
}
