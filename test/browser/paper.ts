import type { Page } from 'playwright-core';

/** From now on the page keeps what it would print. */
export const keepReceipts = (page: Page) =>
  page.evaluate(() => {
    const receipts: string[] = [];
    Object.assign(window, { receipts });
    window.print = () => {
      receipts.push(document.getElementById('print-root')?.textContent ?? '');
      dispatchEvent(new Event('afterprint'));
    };
  });

/** The text of each receipt that was printed. */
export const printedReceipts = (page: Page) => page.evaluate<string[]>('window.receipts');
