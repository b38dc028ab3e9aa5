import { type KeyboardEvent as ReactKeyboardEvent, useEffect, useState } from 'react';
import { write } from '../../app/keyboard/fields';
import { passScan, scanReader } from '../products/scanner';

/** In milliseconds; nobody types this fast. */
const BURST = 60;
/** Neither an amount, which has a point, nor words. */
const CODE = /^(?=.*\p{N})[\p{L}\p{N}-]{5,}$/u;

/**
 * In a dialog a scan is neither an amount nor an Enter that books something: its product goes into the cart. An
 * Enter that is still held down from opening the dialog books nothing either.
 */
export function useScanGuard(): void {
  useEffect(() => {
    const isScan = scanCatcher();
    function hear(event: KeyboardEvent) {
      if (isScan(event) || !event.repeat || event.key !== 'Enter') return;
      event.preventDefault();
      event.stopPropagation();
    }
    addEventListener('keydown', hear, { capture: true });
    return () => removeEventListener('keydown', hear, { capture: true });
  }, []);
}

/** The same for fields beside which selling goes on, as their `onKeyDownCapture`. A scan also ends the typing. */
export function useScanGuardOfFields() {
  const [isScan] = useState(scanCatcher);
  return (event: ReactKeyboardEvent) => {
    const field = event.target as HTMLElement;
    if (isScan(event)) setTimeout(() => field.blur()); // once it shows its own text again
  };
}

type Press = Pick<
  KeyboardEvent,
  'key' | 'timeStamp' | 'target' | 'defaultPrevented' | 'preventDefault' | 'stopPropagation'
>;

/** Tells whether a press has ended a scan. The field that it was typed into then reads as before. */
export function scanCatcher(): (event: Press) => boolean {
  const reader = scanReader({ maxGapMs: BURST });
  let lastPress = 0;
  let before = '';
  return event => {
    const field = event.target instanceof HTMLInputElement ? event.target : undefined;
    if (event.timeStamp - lastPress > BURST) before = field?.value ?? '';
    lastPress = event.timeStamp;
    const code = reader.press(event);
    if (code === undefined || !CODE.test(code) || event.defaultPrevented) return false;
    event.preventDefault();
    event.stopPropagation();
    if (field) write(field, before);
    passScan(code);
    return true;
  };
}
