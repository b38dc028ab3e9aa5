import { useState } from 'react';

/**
 * The dialog that a page has open, as what it is about. `close` reads the page's list again, also after a cancel: a write
 * whose answer was lost may have gone through.
 */
export function useOpenDialog<About>(reload: () => unknown) {
  const [open, setOpen] = useState<About>();
  function close() {
    setOpen(undefined);
    reload();
  }
  return { open, setOpen, close };
}
