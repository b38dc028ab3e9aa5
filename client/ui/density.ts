import { useLayoutEffect } from 'react';

/** Back-office size for the page and everything that floats above it, as long as its frame is there. */
export function useOfficeSize(): void {
  useLayoutEffect(() => {
    document.body.classList.add('tv-office');
    return () => document.body.classList.remove('tv-office');
  }, []);
}
