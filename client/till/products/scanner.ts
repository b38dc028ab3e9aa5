/** How long a half-read code waits for the rest. */
const SCAN_DROP_MS = 600;

type Press = Pick<KeyboardEvent, 'key' | 'timeStamp'>;

/**
 * Tells a scanner, which types a code in one burst and ends it with Enter or Tab, from a person. `press` gives
 * the code when this press has completed one.
 */
export function scanReader({ minLength = 3, maxGapMs = 250 } = {}) {
  let buffer = '';
  let lastPress = 0;
  let lastCharacter = 0;

  return {
    press({ key, timeStamp }: Press): string | undefined {
      const gap = timeStamp - lastPress;
      lastPress = timeStamp;
      if (key === 'Enter' || key === 'Tab') {
        const code = timeStamp - lastCharacter < SCAN_DROP_MS ? buffer : '';
        buffer = '';
        return code.length >= minLength ? code : undefined;
      }
      // Also when the pause ends with a Shift, as before a code that begins with a capital.
      if (gap > maxGapMs || key.startsWith('Arrow')) buffer = '';
      if (key.length !== 1) return undefined;
      buffer += key;
      lastCharacter = timeStamp;
      return undefined;
    },
  };
}

const TYPED_INTO = 'input, textarea, select, [contenteditable]:not([contenteditable="false"])';

const listeners = new Set<(code: string) => void>();

/** A scan that went into a field where no code belongs. */
export function passScan(code: string): void {
  for (const hear of listeners) hear(code);
}

/** A PIN is typed as fast as a scanner types, and into no field. */
const PAD = '.tv-pad';

/** Hears every scan on the page that does not go into a field. Returns how to stop listening. */
export function listenForBarcodeScans(onScan: (code: string) => void): () => void {
  const reader = scanReader();
  function hear(event: KeyboardEvent) {
    if (event.target instanceof Element && event.target.closest(TYPED_INTO)) return;
    if (document.querySelector(PAD)) return;
    const code = reader.press(event);
    if (code === undefined) return;
    event.preventDefault(); // Enter would press the button that was tapped last
    event.stopPropagation();
    onScan(code);
  }
  addEventListener('keydown', hear, { capture: true });
  listeners.add(onScan);
  return () => {
    removeEventListener('keydown', hear, { capture: true });
    listeners.delete(onScan);
  };
}
