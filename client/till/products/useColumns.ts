import { type RefObject, useLayoutEffect, useState } from 'react';

/** How many elements of at least that width, in px, fill a row of the list. */
export function useColumns(list: RefObject<HTMLElement | null>, width: number, gap: number): number {
  const [columns, setColumns] = useState(5);
  useLayoutEffect(() => {
    const element = list.current;
    if (!element) return;
    const count = () => {
      const { paddingInlineStart, paddingInlineEnd } = getComputedStyle(element);
      const room =
        element.clientWidth - Number.parseFloat(paddingInlineStart) - Number.parseFloat(paddingInlineEnd);
      setColumns(Math.max(1, Math.floor((room + gap) / (width + gap))));
    };
    count();
    const observer = new ResizeObserver(count);
    observer.observe(element);
    return () => observer.disconnect();
  }, [list, width, gap]);
  return columns;
}
