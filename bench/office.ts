// How long the owner waits for each page of the back office in a shop with ten thousand products: from the change of
// address, with the page's code not fetched yet, until nothing loads any more and it is drawn.
import { chromium, type Page } from 'playwright-core';
import { adminEntries } from '../client/admin/entries';
import { ReportCatalog } from '../client/reports/catalogue/reports';
import { buildIfStale } from '../scripts/build.mjs';
import { findChromium } from '../scripts/setup.mjs';
import { resolveFeatures } from '../shared/features';
import { openLargeShop } from './till/shop';
import { median } from './timing';

const PIN = '4826';
const TIMES = 3;
const SHOWN = 8;

if (!process.env.FRONT_END) await buildIfStale();
const shop = await openLargeShop();
await shop.setManagerPin(PIN);
const browser = await chromium.launch({ executablePath: findChromium(), args: ['--disable-gpu'] });

for (const type of ['cafe', 'supermarket'] as const) {
  await shop.sellAs(type);
  const features = resolveFeatures(type, '{}');
  const entries = adminEntries({ web: false, supermarket: type === 'supermarket', features, stores: 1 });
  const addresses = [
    ...entries.filter(({ offered }) => offered),
    ...ReportCatalog.filter(({ webOnly }) => !webOnly),
  ].map(({ path }) => path);
  const times = new Map(addresses.map(address => [address, [] as number[]]));
  for (let round = 0; round < TIMES; round++) {
    const page = await openOffice();
    for (const [address, taken] of times) taken.push(await timeToOpen(page, address));
    await page.close();
  }
  const usual = [...times]
    .map(([address, taken]) => ({ address, time: median(taken) }))
    .sort((a, b) => b.time - a.time);
  console.log(
    `\nThe slowest of ${usual.length} pages of a ${type} with 10,000 products; goal under 1000 ms\n`,
  );
  for (const { address, time } of usual.slice(0, SHOWN))
    console.log(`${address.padEnd(48)}${time.toFixed(0).padStart(6)} ms`);
  console.log(
    `${'the median page'.padEnd(48)}${median(usual.map(({ time }) => time))
      .toFixed(0)
      .padStart(6)} ms`,
  );
}

await browser.close();
shop.close();
process.exit();

async function openOffice(): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 1366, height: 768 } });
  await page.addInitScript(`{
    const send = fetch;
    window.underWay = 0;
    window.fetch = async (...request) => {
      underWay++;
      try {
        const reply = await send(...request);
        await reply.clone().arrayBuffer();
        return reply;
      } finally {
        underWay--;
      }
    };
  }`);
  await page.goto(`${shop.url}/admin/learn`);
  await page.locator('[role="dialog"]:focus-within').waitFor();
  await page.keyboard.type(`${PIN}\n`);
  await page.locator('.tv-frame h1').waitFor();
  return page;
}

function timeToOpen(page: Page, address: string): Promise<number> {
  return page.evaluate(`(async () => {
    const start = performance.now();
    history.pushState(null, '', ${JSON.stringify(address)});
    dispatchEvent(new PopStateEvent('popstate'));
    let drawn;
    for (let calm = 0; calm < 10; ) {
      await new Promise(requestAnimationFrame);
      const busy = underWay > 0 || document.querySelector('.tv-loading, .tv-skel, [aria-busy="true"]');
      calm = busy ? 0 : calm + 1;
      if (calm === 2) drawn = performance.now();
    }
    return drawn - start;
  })()`);
}
