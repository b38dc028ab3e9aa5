import { useEffect, useState } from 'react';

/** A page that nobody sees draws no frames. */
const LONGEST_WAIT = 200;

const waiting = new Set<() => void>();
let timer: ReturnType<typeof setTimeout> | undefined;

/**
 * Does the work once the next frame is on its way to the screen, so that what somebody waits for is drawn without
 * it. A timer alone would often come first. Answers how to call it off.
 */
export function afterFrame(work: () => void): () => void {
  waiting.add(work);
  if (timer === undefined) {
    timer = setTimeout(catchUp, LONGEST_WAIT);
    requestAnimationFrame(() => setTimeout(catchUp));
  }
  return () => waiting.delete(work);
}

/** All in one go: what it changes is drawn together. */
function catchUp(): void {
  clearTimeout(timer);
  timer = undefined;
  const due = [...waiting];
  waiting.clear();
  for (const work of due) work();
}

// No key meets a screen that is behind, such as a Pay button that has not heard of the first line yet.
globalThis.addEventListener?.('keydown', catchUp, { capture: true });

/** False in the frame in which a part first appears. */
export function useSettled(): boolean {
  const [settled, setSettled] = useState(false);
  useEffect(() => afterFrame(() => setSettled(true)), []);
  return settled;
}

/** The value as it was, until so many frames have been drawn since it changed. */
export function useFramesLater<Value extends object>(value: Value, frames: number): Value {
  const [late, setLate] = useState(value);
  useEffect(() => {
    let callOff: (() => void) | undefined;
    function wait(left: number) {
      if (left > 0) callOff = afterFrame(() => wait(left - 1));
      else setLate(value);
    }
    wait(frames);
    return () => callOff?.();
  }, [value, frames]);
  return frames > 0 ? late : value;
}
