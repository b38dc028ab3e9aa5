import { useEffect, useEffectEvent } from 'react';
import { passScan, scanReader } from '../products/scanner';

/**
 * While money is being taken, a scan is neither an amount nor an Enter that books the sale: its product goes
 * into the cart. `onScan` takes the code out of the field that it was typed into. An Enter that is still held
 * down from opening the payment books nothing either.
 */
export function useScanGuard(onScan?: (code: string) => void): void {
  const takeOut = useEffectEvent((code: string) => onScan?.(code));
  useEffect(() => {
    const reader = scanReader({ minLength: 5, maxGapMs: 60 }); // nobody types this fast
    function hear(event: KeyboardEvent) {
      const code = reader.press(event);
      const isHeld = event.repeat && event.key === 'Enter';
      if ((code === undefined && !isHeld) || event.defaultPrevented) return;
      event.preventDefault();
      event.stopPropagation();
      if (code === undefined) return;
      takeOut(code);
      passScan(code);
    }
    addEventListener('keydown', hear, { capture: true });
    return () => removeEventListener('keydown', hear, { capture: true });
  }, []);
}

export const withoutScan = (text: string, code: string): string =>
  text.endsWith(code) ? text.slice(0, -code.length) : text;
