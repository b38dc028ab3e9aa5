import { useState } from 'react';

/**
 * Holds which dialog a page has open, or the row that it is for. `close` also reads the page's list again, even after a
 * cancel: a write whose answer was lost may have gone through.
 */
export function useOpenDialog<About>(reload: () => unknown) {
  const [open, setOpen] = useState<About>();
  function close() {
    setOpen(undefined);
    reload();
  }
  return { open, setOpen, close };
}
