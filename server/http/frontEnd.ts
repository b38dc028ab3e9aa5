import { existsSync, readdirSync, realpathSync } from 'node:fs';
import { basename, dirname, extname, isAbsolute, join, relative, resolve, sep } from 'node:path';
import express, { type RequestHandler } from 'express';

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

/** Files under assets/ carry their content's hash in their name. */
const FOR_GOOD = 'public, max-age=31536000, immutable';

/** The built screens, and their one page for every address that only the screens know. */
export function frontEnd(folder: string): RequestHandler[] {
  if (!existsSync(join(folder, 'index.html'))) return [];
  const assets = join(folder, 'assets');
  const files = express.static(folder, {
    setHeaders: (res, path) => {
      res.set('Cache-Control', path.startsWith(assets) ? FOR_GOOD : 'no-cache');
    },
  });
  const singlePage: RequestHandler = (req, res, next) => {
    if (req.method !== 'GET') return next();
    res.set('Cache-Control', 'no-cache').sendFile('index.html', { root: folder });
  };
  return [packedAssets(assets), files, singlePage];
}

/** Sends what the build has compressed already, in the best form that the browser takes. */
function packedAssets(folder: string): RequestHandler {
  const names = new Set(readdirSync(folder));
  const packings = [
    { encoding: 'br', ending: '.br' },
    { encoding: 'gzip', ending: '.gz' },
  ];
  return (req, res, next) => {
    const name = req.path.replace(/^\/assets\//, '');
    const packing = packings.find(
      ({ encoding, ending }) => names.has(name + ending) && req.acceptsEncodings(encoding),
    );
    if (!packing) return next();
    res.vary('Accept-Encoding').type(extname(name));
    res.set({ 'Cache-Control': FOR_GOOD, 'Content-Encoding': packing.encoding });
    res.sendFile(name + packing.ending, { root: folder, cacheControl: false });
  };
}
