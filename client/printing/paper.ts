import { translate as t } from '../app/language';

export type Paper = typeof import('../receipts/paper');

/** What draws receipts and slips. The till opens without it, and fetches it before anything has to print. */
export async function paper(): Promise<Paper> {
  try {
    return await import('../receipts/paper');
  } catch {
    throw new Error(t('The receipt could not be drawn. Load the page again.'));
  }
}

/** By then the menu is on the screen. */
const WHEN_IDLE = 2000;

/** For the page that sells, so that no receipt waits for the network. Answers how to call it off. */
export function fetchPaperWhenIdle(): () => void {
  const timer = setTimeout(async () => {
    // Whatever is missing is fetched again for the print that needs it.
    await paper().catch(() => {});
    document.fonts.load('1em "Tavlin Mono"').catch(() => {});
  }, WHEN_IDLE);
  return () => clearTimeout(timer);
}
