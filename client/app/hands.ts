/** Nobody who is at work lets so many milliseconds pass between two taps. */
const REST = 1000;

let lastMove = Number.NEGATIVE_INFINITY;

for (const type of ['pointerdown', 'pointermove', 'keydown']) {
  globalThis.addEventListener?.(type, () => (lastMove = performance.now()), { capture: true, passive: true });
}

const restLeft = () => lastMove + REST - performance.now();

/** Whether the page may move its buttons: nobody has touched it for a moment. */
export const handsRest = (): boolean => restLeft() <= 0;

/** Does the work as soon as the hands rest. Answers how to call it off. */
export function whenHandsRest(work: () => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  function look() {
    if (handsRest()) work();
    else timer = setTimeout(look, restLeft());
  }
  look();
  return () => clearTimeout(timer);
}

/** Somebody is in the middle of something, which must not be taken away. */
export const isDialogOpen = (): boolean =>
  document.querySelector('[role="dialog"], [role="alertdialog"]') !== null;
