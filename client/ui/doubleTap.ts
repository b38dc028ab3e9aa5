/** Milliseconds: longer than the second half of a double tap takes, shorter than the next thing that a person does. */
const DOUBLE_TAP = 400;
/** Where a second press would destroy something, a hesitant double tap counts too. */
export const SLOW_DOUBLE_TAP = 600;
/** How far beside the first touch the second one lands, in px. */
const SLIP = 36;

let last: PointerEvent | undefined;
/** The press that opened, closed or removed something. */
let ended: { press: PointerEvent; within: number } | undefined;
let beforeLast: PointerEvent | undefined;

if (typeof document !== 'undefined') {
  const remember = (event: PointerEvent) => ([beforeLast, last] = [last, event]);
  document.addEventListener('pointerdown', remember, { capture: true, passive: true });
  document.addEventListener('click', dropSecondTap, { capture: true });
}

/** For whatever opens or closes under the finger: the rest of a double tap presses nothing of what is there now. */
export function endDoubleTap(within = DOUBLE_TAP): void {
  if (!last) return;
  ended = { press: last, within };
  const rest = within - (performance.now() - last.timeStamp);
  if (!(rest > 0)) return;
  const shield = document.createElement('div');
  shield.className = 'tv-shield';
  shield.style.translate = `${last.clientX - SLIP}px ${last.clientY - SLIP}px`;
  shield.style.width = shield.style.height = `${2 * SLIP}px`;
  shield.addEventListener('mousedown', event => event.preventDefault()); // the focus stays where it is
  document.body.append(shield);
  setTimeout(() => shield.remove(), rest);
}

/** A slow page handles the second tap when the shield is gone. The event still says when the finger came down. */
function dropSecondTap(click: MouseEvent): void {
  if (click.detail === 0 || !last || !ended || ended.press !== beforeLast) return;
  const { press, within } = ended;
  const slip = Math.max(Math.abs(last.clientX - press.clientX), Math.abs(last.clientY - press.clientY));
  const isQuick = click.detail > 1 || last.timeStamp - press.timeStamp < within;
  if (slip >= SLIP || !isQuick) return;
  click.preventDefault();
  click.stopPropagation();
}

/** When the finger or the mouse button came down for this click, on the clock of `performance.now()`. */
export const pressStartOf = (click: Pick<MouseEvent, 'timeStamp'>): number =>
  last?.timeStamp ?? click.timeStamp;
