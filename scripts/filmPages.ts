import { readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { normalizePath, type Plugin } from 'vite';

type Film = { title: string; folder: string; episode: string; scenes: object[] };

const LEARN = join(import.meta.dirname, '../client/learn');
const read = (file: string) => readFileSync(join(LEARN, file), 'utf8');

/** The page of the film at this path: film.html, with the film's entry of films.json in its blanks. */
function filmPageAt(path: string): string | undefined {
  const file = /(?:^|\/)learn\/([^/]+\.html)$/.exec(normalizePath(path))?.[1];
  const film: Film | undefined = file && JSON.parse(read('films.json'))[file];
  if (!film) return undefined;
  // The player takes its scene list as JSON text.
  const blanks = { ...film, scenes: JSON.stringify(JSON.stringify(film.scenes)) };
  return read('film.html').replace(/__(\w+)__/g, (_, name: keyof Film) => blanks[name]);
}

/** Gives each film its own page under /learn/, in the build and while developing. */
export function filmPages(): Plugin {
  return {
    name: 'film-pages',
    enforce: 'pre',
    resolveId: path => (filmPageAt(path) ? normalizePath(join(LEARN, basename(path))) : null),
    load: filmPageAt,
    configureServer(server) {
      server.middlewares.use(({ url = '' }, res, next) => {
        const page = filmPageAt(url);
        if (!page) return next();
        server
          .transformIndexHtml(url, page)
          .then(html => res.setHeader('Content-Type', 'text/html').end(html), next);
      });
    },
  };
}
