import { useLayoutEffect } from 'react';

/** Back-office size for the page and everything that floats above it, as long as its frame is there. */
export const useOfficeSize = (): void => useBodyClass('tv-office');

/**
 * Tells the styles which page is there. `body:has(…)` would say it too, but the browser then looks through the page
 * again with every element that comes or goes.
 */
export function useBodyClass(name: string): void {
  useLayoutEffect(() => {
    document.body.classList.add(name);
    return () => document.body.classList.remove(name);
  }, [name]);
}
