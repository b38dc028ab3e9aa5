/**
 * A quick second press at the same spot counts only on what the first one met. So whenever something else comes to
 * lie there, that spot takes no press for a moment: longer than the second half of a double tap takes, shorter than
 * the next thing that a person does.
 */
const DOUBLE_TAP = 400;
/** The same after a press for which `guardLonger` was called, in milliseconds from the change as well. */
const AFTER = { removed: 600, booked: 1000 };
/** How far beside the first touch the second one lands, in px. */
const SLIP = 36;
/** The answer that changes the screen takes no longer. */
const AWAITED = 20_000;

const PRESSABLE =
  'button, a, label, input, textarea, select, summary, tr, .tv-overlay, [role="button"], [role="option"], [role^="menuitem"]';
const BY_POINTER = ['pointerup', 'mousedown', 'mouseup', 'click', 'dblclick'] as const;

/** The last press that counted, and what lies at its spot since then. */
export type Press = { x: number; y: number; at: number; guard: number; there: Met; changedAt?: number };
type Met = { element: Element | null; words: string };

let last: PointerEvent | undefined;
let press: Press | undefined;
let isDropped = false;
let isDown = false;
let frame = 0;
let shield: HTMLElement | undefined;

const changes = typeof document === 'undefined' ? undefined : new MutationObserver(lookInNextFrame);

if (changes) {
  const first = { capture: true, passive: true };
  document.addEventListener('pointerdown', judge, first);
  document.addEventListener('pointerup', release, first);
  for (const type of BY_POINTER) document.addEventListener(type, drop, { capture: true });
  document.addEventListener('scroll', lookInNextFrame, first);
  // Whoever scrolls or types meanwhile aims anew; a key of the keyboard on the screen is a press like others.
  const aimAnew = (event: Event) => event.isTrusted && forget();
  for (const type of ['wheel', 'keydown', 'pointercancel']) document.addEventListener(type, aimAnew, first);
}

function judge(event: PointerEvent): void {
  last = event;
  if (frame) look(); // a slow page has not yet drawn what it changed
  isDropped = isSecondHalf(event);
  if (isDropped) {
    event.stopPropagation();
    return;
  }
  shield?.remove(); // whoever has pressed something else aims anew
  const { clientX: x, clientY: y, timeStamp: at } = event;
  isDown = true;
  press = { x, y, at, guard: DOUBLE_TAP, there: whatLiesAt(x, y) };
  changes?.observe(document, { subtree: true, childList: true, attributes: true, characterData: true });
}

/** The event says when the finger came down, however late a slow page hears of it. */
function isSecondHalf(event: PointerEvent): boolean {
  if (isShield(event.target)) return true;
  if (press?.changedAt === undefined || event.timeStamp >= press.changedAt + press.guard) return false;
  return isAtSpot(pointOf(event), press);
}

type Point = Pick<Press, 'x' | 'y'>;
const pointOf = ({ clientX: x, clientY: y }: PointerEvent): Point => ({ x, y });
const isAtSpot = (one: Point, other: Point): boolean =>
  Math.max(Math.abs(one.x - other.x), Math.abs(one.y - other.y)) < SLIP;

function release(event: PointerEvent): void {
  isDown = false;
  if (press && !isAtSpot(pointOf(event), press)) forget(); // something was dragged
  lookInNextFrame();
}

function drop(event: MouseEvent): void {
  const isByKey = event.type === 'click' && event.detail === 0;
  if (!isDropped || isByKey) return;
  event.preventDefault(); // the focus stays where it is
  event.stopPropagation();
}

function lookInNextFrame(): void {
  if (press) frame ||= requestAnimationFrame(look);
}

function look(): void {
  cancelAnimationFrame(frame);
  frame = 0;
  if (!press || isDown) return; // a press that has begun is finished first
  const now = performance.now();
  const there = whatLiesAt(press.x, press.y);
  const isSame = there.element === press.there.element && there.words === press.there.words;
  press.there = there;
  if (now - press.at > AWAITED) forget();
  else if (!isSame) guardSpot(press, now);
}

function forget(): void {
  press = undefined;
  isDown = false;
  changes?.disconnect();
  shield?.remove();
}

/** A finger is down: what it meets stays until it comes up, or the press would be lost. */
export const isPressing = (): boolean => isDown;

/** What lies there, under the shields too. */
export function elementAt(x: number, y: number): Element | null {
  const element = document.elementFromPoint(x, y);
  if (!isShield(element)) return element;
  return document.elementsFromPoint(x, y).find(other => !isShield(other)) ?? null;
}

/** Figures may change with each press, as on a button that names the total. */
function whatLiesAt(x: number, y: number): Met {
  const pressable = elementAt(x, y)?.closest(PRESSABLE) ?? null;
  const words = `${pressable?.ariaLabel} ${pressable?.textContent}`.replace(/[\d.,]+/g, '').toLowerCase();
  return { element: pressable, words };
}

function guardSpot(press: Press, now: number): void {
  press.changedAt = now;
  shield?.remove();
  const { x, y, guard } = press;
  shield = shieldPlace({ left: x - SLIP, top: y - SLIP, width: 2 * SLIP, height: 2 * SLIP }, guard);
}

const isShield = (target: EventTarget | null) =>
  target instanceof Element && target.classList.contains('tv-shield');

/** A place on the screen that takes no press for so many milliseconds. */
export function shieldPlace(
  { left, top, width, height }: Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>,
  lasts: number,
): HTMLElement {
  const shield = document.createElement('div');
  shield.className = 'tv-shield';
  shield.style.cssText = `translate: ${left}px ${top}px; width: ${width}px; height: ${height}px`;
  document.body.append(shield);
  setTimeout(() => shield.remove(), lasts);
  return shield;
}

/**
 * For a press that books or removes something, or opens what books: the spot stays guarded for longer once the screen
 * has changed.
 */
export function guardLonger(after: keyof typeof AFTER): void {
  if (press) press.guard = Math.max(press.guard, AFTER[after]);
}

/** For a question that opens as its press leaves a field: what lies under the finger is not pressed as well. */
export function dropPress(): void {
  isDropped = true;
}

/** The press that begins an action, for `meansAnother` when the action is done; null where a key began it. */
export const latestPress = (): Press | null => press ?? null;

/**
 * For a button that looks as before and now means something else. Whoever has pressed another spot since the action
 * began means what lies there.
 */
export function meansAnother(began = latestPress()): void {
  if (!press || !began || !isAtSpot(press, began)) return;
  guardLonger('removed');
  guardSpot(press, performance.now());
}

/** When the finger or the mouse button came down for this click, on the clock of `performance.now()`. */
export const pressStartOf = (click: Pick<MouseEvent, 'timeStamp'>): number =>
  last?.timeStamp ?? click.timeStamp;
