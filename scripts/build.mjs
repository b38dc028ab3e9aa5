// Builds the screens, the server and the thin engine into dist/, when their sources have changed since the last time.
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { brotliCompressSync, constants, gzipSync } from 'node:zlib';
import { listOutsidePackages } from './outsidePackages.mjs';
import { takeTurn } from './setup.mjs';

const STAMP = 'dist/built-from';
/** The highest quality takes twenty times as long, for a few bytes that never leave this machine. */
const BROTLI = { params: { [constants.BROTLI_PARAM_QUALITY]: 6 } };
/** Each list is built by itself: sharing chunks with other pages would make the till's first load larger. */
const PAGES = [
  ['client/index.html', 'client/customer-display.html'],
  Object.keys(JSON.parse(readFileSync('client/learn/films.json', 'utf8'))).map(
    file => `client/learn/${file}`,
  ),
  ['client/manager.html'],
];

export async function buildIfStale() {
  const sources = fingerprint([
    'client',
    'server',
    'mobile',
    'shared',
    'package-lock.json',
    'vite.config.ts',
    'scripts/filmPages.ts',
  ]);
  const isBuilt = () => existsSync(STAMP) && readFileSync(STAMP, 'utf8') === sources;
  if (isBuilt()) return;
  const endTurn = takeTurn();
  try {
    if (!isBuilt()) await buildAll(sources);
  } finally {
    endTurn();
  }
}

async function buildAll(sources) {
  console.log('Building…');
  const fresh = `dist.${process.pid}`;
  try {
    await Promise.all([
      buildScreens(join(fresh, 'client')),
      buildServer(join(fresh, 'server')),
      buildThinEngine(join(fresh, 'mobile')),
    ]);
    writeFileSync(join(fresh, 'built-from'), sources);
    rmSync('dist', { recursive: true, force: true });
    renameSync(fresh, 'dist');
  } finally {
    rmSync(fresh, { recursive: true, force: true });
  }
}

async function buildScreens(folder) {
  const { build } = await import('vite');
  for (const input of PAGES) {
    const into = { outDir: join('..', folder), emptyOutDir: false };
    await build({ logLevel: 'warn', build: { ...into, rolldownOptions: { input } } });
  }
  const assets = join(folder, 'assets');
  for (const name of readdirSync(assets).filter(name => /\.(js|css|svg)$/.test(name))) {
    const content = readFileSync(join(assets, name));
    // Browsers take brotli from this machine alone; tablets on the shop's network get the other.
    writeFileSync(join(assets, `${name}.br`), brotliCompressSync(content, BROTLI));
    writeFileSync(join(assets, `${name}.gz`), gzipSync(content, { level: 9 }));
  }
}

const buildServer = folder => buildBackend('server/main.ts', folder, { packages: 'external' });

/** A host that starts it brings Node and SQLite's native part, and nothing else. */
async function buildThinEngine(folder) {
  await buildBackend('mobile/main.ts', folder, {
    external: ['better-sqlite3', 'pg'],
    // Express asks for Node's own modules with require().
    banner: {
      js: "import { createRequire as requireFrom } from 'node:module'; const require = requireFrom(import.meta.url);",
    },
  });
  writeFileSync(join(folder, 'package.json'), '{ "type": "module" }\n');
}

async function buildBackend(main, folder, options) {
  const { build } = await import('esbuild');
  const threads = readdirSync('server/threads').map(file => ({
    in: join('server/threads', file),
    out: join('threads', basename(file, '.ts')),
  }));
  const { metafile } = await build({
    metafile: true,
    entryPoints: [{ in: main, out: 'main' }, ...threads],
    outdir: folder,
    bundle: true,
    splitting: true,
    platform: 'node',
    format: 'esm',
    target: 'node20',
    sourcemap: 'linked',
    logLevel: 'warning',
    ...options,
  });
  listOutsidePackages(folder, metafile);
}

function fingerprint(paths) {
  const hash = createHash('sha256');
  for (const path of paths) {
    const files = statSync(path).isDirectory()
      ? readdirSync(path, { recursive: true, withFileTypes: true })
          .filter(entry => entry.isFile() && !/\.test\.tsx?$/.test(entry.name))
          .map(entry => join(entry.parentPath, entry.name))
          .sort()
      : [path];
    for (const file of files) hash.update(`${file}\0`).update(readFileSync(file));
  }
  return hash.digest('hex');
}

if (import.meta.filename === process.argv[1]) await buildIfStale();
