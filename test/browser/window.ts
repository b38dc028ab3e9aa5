import {
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  chromium,
  type Page,
} from 'playwright-core';
import { onTestFinished } from 'vitest';
import { findHeadlessChromium } from '../../scripts/setup.mjs';

/** Playwright wipes a window and hands it on as new; its types leave that out, and another version may not do it. */
type TestBrowser = Browser & {
  windowIsTaken?: boolean;
  _newContextForReuse?(options: BrowserContextOptions): Promise<BrowserContext>;
  _disconnectFromReusedContext(reason: string): Promise<void>;
  _connection: { toImpl?(context: BrowserContext): Wiping };
};

/** How it wipes: it empties the cache, and visits each of these origins to clear what pages have stored there. */
type Wiping = { clearCache(): Promise<void>; _origins: Set<string> };

/** A page is gone before the code that V8 optimises for it has paid. */
const FLAGS = ['--disable-gpu', '--js-flags=--no-maglev --no-turbofan'];

/** It takes a while to start, so one serves every file that this process runs, and ends with the process. */
const kept = globalThis as { testBrowser?: Promise<TestBrowser> };

async function startBrowser(): Promise<TestBrowser> {
  const browser = await chromium.launch({ executablePath: findHeadlessChromium(), args: FLAGS });
  browser.once('disconnected', () => delete kept.testBrowser); // after a crash the next test gets a new one
  return browser as TestBrowser;
}

/** A new window costs as much as all that a short test does in it: a test's first plain one has served before. */
export async function openWindow(options: BrowserContextOptions, isPlain: boolean): Promise<BrowserContext> {
  kept.testBrowser ??= startBrowser();
  const browser = await kept.testBrowser;
  if (!isPlain || browser.windowIsTaken || !browser._newContextForReuse) {
    const context = await browser.newContext(options);
    onTestFinished(() => context.close());
    return context;
  }
  browser.windowIsTaken = true;
  const context = await browser._newContextForReuse(options);
  await context.setOffline(false); // the one thing that it keeps
  onTestFinished(async () => {
    // Left as it is, the page would go on asking a shop that is closed. One that hangs is thrown away.
    const [page] = context.pages();
    if (page) await leave(page, browser._connection.toImpl?.(context)).catch(() => context.close());
    await browser._disconnectFromReusedContext('The test is over.');
    browser.windowIsTaken = false;
  });
  return context;
}

/**
 * The next test's shop has the same address, so what the browser has read and compiled serves there too: a page then
 * opens with half the work. What pages have stored is cleared from an answer that runs no scripts.
 */
async function leave(page: Page, wiping?: Wiping): Promise<void> {
  const { origin } = new URL(page.url());
  if (wiping && origin !== 'null') {
    wiping.clearCache = async () => {};
    await page.unrouteAll();
    await page.goto(`${origin}/api`, { timeout: 3000 });
    const devTools = await page.context().newCDPSession(page);
    await devTools.send('Storage.clearDataForOrigin', { origin, storageTypes: 'all' });
    await devTools.detach();
    wiping._origins.delete(origin);
  }
  await page.goto('about:blank', { timeout: 3000 });
}
