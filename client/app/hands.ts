/** Nobody who is at work lets so many milliseconds pass between two taps. */
const REST = 1000;

let lastMove = Number.NEGATIVE_INFINITY;

for (const type of ['pointerdown', 'pointermove', 'keydown']) {
  globalThis.addEventListener?.(type, () => (lastMove = performance.now()), { capture: true, passive: true });
}

const restLeft = () => lastMove + REST - performance.now();

/** Whether the page may move its buttons: nobody has touched it for a moment. */
export const handsRest = (): boolean => restLeft() <= 0;

/**
 * Does the work as soon as the hands rest. Where they don't, it waits until then, on the clock of `performance.now()`,
 * and comes right after a press: the next one is farthest away. Answers how to call it off.
 */
export function whenHandsRest(work: () => void, waitsUntil = Number.POSITIVE_INFINITY): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  function look() {
    if (handsRest()) finish();
    else timer = setTimeout(look, restLeft());
  }
  function lookAfterPress() {
    if (performance.now() < waitsUntil) return;
    clearTimeout(timer);
    timer = setTimeout(finish); // the press is heard first
  }
  function finish() {
    callOff();
    work();
  }
  function callOff() {
    clearTimeout(timer);
    globalThis.removeEventListener?.('pointerup', lookAfterPress);
  }
  globalThis.addEventListener?.('pointerup', lookAfterPress);
  look();
  return callOff;
}

/** Somebody is in the middle of something, which must not be taken away. */
export const isDialogOpen = (): boolean =>
  document.querySelector('[role="dialog"], [role="alertdialog"]') !== null;
