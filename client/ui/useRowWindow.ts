import { measureElement, useVirtualizer } from '@tanstack/react-virtual';
import { useEffect, useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';

const WHOLE = 150; // up to here a browser draws the whole table without effort
const ROW = 44;

/** Which rows of a long table are drawn: those in sight, and all of them on paper. */
export function useRowWindow(count: number, table: HTMLElement | null) {
  const printing = usePrinting();
  const on = count > WHOLE && !printing;
  const inSight = useInSight(on ? table : null);
  const [above, setAbove] = useState(0);
  const scroller = on && table && inSight ? scrollerOf(table) : null;

  useLayoutEffect(() => {
    const head = table?.querySelector('thead');
    if (!scroller || !table || !head) return;
    const top = table.getBoundingClientRect().top - scroller.getBoundingClientRect().top + scroller.scrollTop;
    setAbove(Math.round(top + head.offsetHeight));
  });

  const rows = useVirtualizer({
    count,
    enabled: on,
    getScrollElement: () => scroller,
    estimateSize: () => ROW,
    // Rows of a hidden table have no height, and ever more of them would seem to fit.
    measureElement: (...row) => measureElement(...row) || ROW,
    overscan: 15,
    scrollMargin: above,
  });

  if (!on) return null;
  const shown = rows.getVirtualItems();
  return {
    shown,
    measure: rows.measureElement,
    before: (shown[0]?.start ?? above) - above,
    after: rows.getTotalSize() - ((shown.at(-1)?.end ?? above) - above),
  };
}

/** False while the table, or something around it, is hidden: it then keeps its place. */
function useInSight(table: HTMLElement | null): boolean {
  const [inSight, setInSight] = useState(false);
  useLayoutEffect(() => {
    if (!table) return;
    const look = () => setInSight(table.offsetHeight > 0);
    look();
    const observer = new ResizeObserver(look);
    observer.observe(table);
    return () => observer.disconnect();
  }, [table]);
  return inSight;
}

function usePrinting(): boolean {
  const [printing, setPrinting] = useState(false);
  useEffect(() => {
    // The browser lays the paper out right after this event.
    const start = () => flushSync(() => setPrinting(true));
    const end = () => setPrinting(false);
    addEventListener('beforeprint', start);
    addEventListener('afterprint', end);
    return () => {
      removeEventListener('beforeprint', start);
      removeEventListener('afterprint', end);
    };
  }, []);
  return printing;
}

function scrollerOf(element: HTMLElement): HTMLElement {
  for (let up = element.parentElement; up; up = up.parentElement) {
    if (up.scrollHeight > up.clientHeight && /auto|scroll/.test(getComputedStyle(up).overflowY)) return up;
  }
  return document.documentElement;
}
