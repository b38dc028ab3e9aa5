// Imports point one way: everything may use shared/, the thin engine may use server/, and nobody imports
// a screen of another program or an entry point.
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { dirname, join, normalize } from 'node:path';

const MAY_IMPORT = {
  shared: [],
  server: ['shared'],
  client: ['shared'],
  mobile: ['shared', 'server'],
  shell: ['shared'],
  standins: ['shared'],
};
const ENTRY_POINTS = new Set(['server/main', 'client/app/main', 'mobile/main', 'shell/main']);

const faults = [];
for (const area of Object.keys(MAY_IMPORT).filter(existsSync)) {
  for (const file of readdirSync(area, { recursive: true }).filter(name => /(?<!\.test)\.tsx?$/.test(name))) {
    checkFile(area, join(area, file));
  }
}
for (const fault of faults) console.error(fault);
process.exit(faults.length > 0 ? 1 : 0);

function checkFile(area, file) {
  const source = readFileSync(file, 'utf8');
  for (const [, target] of source.matchAll(/(?:from|import)\s*\(?\s*'(\.[^']*)'/g)) {
    const path = normalize(join(dirname(file), target));
    const other = path.split(/[\\/]/, 1)[0];
    if (other !== area && !MAY_IMPORT[area].includes(other)) faults.push(`${file} must not import ${path}`);
    if (ENTRY_POINTS.has(path)) faults.push(`${file} imports an entry point: ${path}`);
  }
}
