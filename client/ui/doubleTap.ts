/** Longer than the second half of a double tap takes, shorter than the next thing that a person does. */
const DOUBLE_TAP = 400;

let last: PointerEvent | undefined;
if (typeof document !== 'undefined') {
  document.addEventListener('pointerdown', event => (last = event), { capture: true, passive: true });
}

/** For whatever opens or closes under the finger: the rest of a double tap presses nothing of what is there now. */
export function endDoubleTap(): void {
  const rest = last ? DOUBLE_TAP - (performance.now() - last.timeStamp) : 0;
  if (!(rest > 0)) return;
  const shield = document.createElement('div');
  shield.className = 'tv-shield';
  shield.style.translate = `${last!.clientX}px ${last!.clientY}px`;
  shield.addEventListener('mousedown', event => event.preventDefault()); // the focus stays where it is
  document.body.append(shield);
  setTimeout(() => shield.remove(), rest);
}
