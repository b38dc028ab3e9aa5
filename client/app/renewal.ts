/**
 * The program is updated while its pages stay open: the code that such a page has not fetched yet is gone from the
 * server. Then it is loaded anew, and what must outlive it is held over.
 */
const keepers: (() => void)[] = [];

/** The text that `give` has then is held over under that key; an empty one is not. */
export function keepOverRenewal(key: string, give: () => string | undefined): void {
  keepers.push(() => {
    const text = give();
    if (text) sessionStorage.setItem(key, text);
  });
}

/** What the page before has held over, once. */
export function takeOver(key: string): string {
  try {
    const kept = sessionStorage.getItem(key) ?? '';
    sessionStorage.removeItem(key);
    return kept;
  } catch {
    return '';
  }
}

let renewing = false;
/** Nothing is lost with this page, so nobody need be asked. */
export const isRenewing = (): boolean => renewing;

/** Loads the page anew, at the same address. */
export function renewPage(): void {
  try {
    for (const keep of keepers) keep();
    renewing = true;
  } catch {
    // Storage is full or forbidden: whoever would lose something is asked.
  }
  location.reload();
}

const ENTRY = /<script type="module"[^>]*? src="([^"]+\.js)"/;

/** Whether the server has another build by now. One that cannot be reached has told nothing. */
async function isOutdated(): Promise<boolean> {
  try {
    const answer = await fetch(location.pathname, { cache: 'no-store' });
    const entry = answer.ok && ENTRY.exec(await answer.text())?.[1];
    const own = document.querySelector<HTMLScriptElement>('script[type="module"][src]');
    return Boolean(entry && own && new URL(entry, location.href).href !== own.src);
  } catch {
    return false;
  }
}

const RENEWED_AT = 'tavlin_renewed_at';
/** A second time so soon would not help either. */
const ONCE_IN = 30_000;

/** After code could not be fetched: loads the page anew if that helps. Answers whether it does. */
export async function renewIfOutdated(): Promise<boolean> {
  if (!(await isOutdated())) return false;
  try {
    if (Date.now() - Number(sessionStorage.getItem(RENEWED_AT)) < ONCE_IN) return false;
    sessionStorage.setItem(RENEWED_AT, String(Date.now()));
  } catch {
    return false;
  }
  renewPage();
  return true;
}
