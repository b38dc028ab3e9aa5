// Every text that a screen shows has its Arabic, in the file that is loaded with the screen.
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { type AreaFile, textFaults } from './texts';

const ARABIC = 'client/i18n/ar';

const areas: AreaFile[] = await Promise.all(
  readdirSync(ARABIC, { recursive: true, encoding: 'utf8' })
    .filter(file => file.endsWith('.ts'))
    .map(async file => {
      const name = file.replace('.ts', '').replaceAll('\\', '/');
      const content = await import(pathToFileURL(join(ARABIC, file)).href);
      return { name, texts: Object.values(content)[0] as AreaFile['texts'] };
    }),
);
const faults = textFaults(
  areas,
  sourcesOf('client'),
  ['server', 'shared', 'mobile', 'shell', 'standins'].flatMap(sourcesOf),
);
for (const fault of faults) console.error(fault);
process.exit(faults.length > 0 ? 1 : 0);

function sourcesOf(folder: string) {
  if (!existsSync(folder)) return [];
  return readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter(file => /(?<!\.test)\.tsx?$/.test(file) && !file.startsWith(join('i18n', 'ar')))
    .map(file => ({ path: join(folder, file), code: readFileSync(join(folder, file), 'utf8') }));
}
