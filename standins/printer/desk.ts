import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { pictureOf } from './picture';
import { type PrintedJob, startPrinter } from './printer';

type Listed = { name: string; isDefault?: boolean; ip?: string; port?: number };

const USUAL: Listed[] = [
  { name: 'Counter', isDefault: true, ip: '127.0.0.1', port: 9100 },
  { name: 'Kitchen', ip: '127.0.0.1', port: 9101 },
  { name: 'USB' },
];

/** Starts a printer for each loopback address in the shell's `printers.json`. Their paper lands in `paper/`. */
export async function startDeskPrinters(userData: string): Promise<void> {
  const list = join(userData, 'printers.json');
  const paper = join(userData, 'paper');
  mkdirSync(paper, { recursive: true });
  if (!existsSync(list)) writeFileSync(list, JSON.stringify(USUAL, null, 2));

  function keep(name: string, job: PrintedJob): void {
    if (job.drawerPins.length > 0) console.log(`[${name}] The drawer opens.`);
    if (job.text) console.log(`[${name}] ${job.text}`);
    if (job.widthDots === 0) return;
    const file = join(paper, `${job.lastByteAt}-${encodeURIComponent(name)}.png`);
    writeFileSync(file, pictureOf(job));
    console.log(`[${name}] ${file}`);
  }

  for (const { name, ip, port = 9100 } of JSON.parse(readFileSync(list, 'utf8')) as Listed[]) {
    if (ip !== '127.0.0.1') continue;
    await startPrinter(port, job => keep(name, job)).catch(error =>
      console.warn(`[${name}] ${error.message}`),
    );
  }
}
