/**
 * Tooltips for the mouse and the keyboard: whatever carries `data-tip` shows that text. One listener and one
 * box serve the whole page, so a table with a thousand icon buttons costs nothing extra.
 */

let box: HTMLElement | undefined;
let owner: Element | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;

export function tipProps(text: string | undefined): { 'data-tip'?: string } {
  if (text && !box && typeof document !== 'undefined') watch();
  return text ? { 'data-tip': text } : {};
}

function watch() {
  box = document.createElement('div');
  box.className = 'tv-tip tv-tip-float';
  box.ariaHidden = 'true'; // the button's own name already says it
  box.hidden = true;
  document.addEventListener('pointerover', event => {
    if (event.pointerType !== 'touch') follow(event.target, 500);
  });
  document.addEventListener('focusin', event => {
    if (event.target instanceof Element && event.target.matches(':focus-visible')) follow(event.target, 0);
  });
  for (const type of ['focusout', 'pointerdown', 'keydown', 'scroll']) {
    document.addEventListener(type, hide, { capture: true, passive: true });
  }
}

function follow(target: EventTarget | null, delay: number) {
  const next = target instanceof Element ? (target.closest('[data-tip]') ?? undefined) : undefined;
  if (next === owner) return;
  const wasOpen = box?.hidden === false;
  hide();
  owner = next;
  if (next) timer = setTimeout(() => show(next), wasOpen ? 0 : delay);
}

function hide() {
  if (!owner) return;
  clearTimeout(timer);
  owner = undefined;
  if (box) box.hidden = true;
}

function show(target: Element) {
  if (!box || !target.isConnected || !target.hasAttribute('data-tip')) return;
  document.body.append(box);
  box.textContent = target.getAttribute('data-tip');
  box.hidden = false;
  const at = target.getBoundingClientRect();
  const own = box.getBoundingClientRect();
  const middle = at.left + at.width / 2 - own.width / 2;
  const below = at.bottom + 6;
  box.style.left = `${Math.max(4, Math.min(middle, innerWidth - own.width - 4))}px`;
  box.style.top = `${below + own.height > innerHeight ? at.top - own.height - 6 : below}px`;
}
