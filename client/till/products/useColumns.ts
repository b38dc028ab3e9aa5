import { type RefObject, useLayoutEffect, useState } from 'react';

/** How much room an element has for its children from side to side, in px; 0 until it is laid out. */
export function useWidthInside(element: RefObject<HTMLElement | null>): number {
  const [width, setWidth] = useState(0);
  useLayoutEffect(() => {
    const list = element.current;
    if (!list) return;
    const measure = () => {
      const { paddingInlineStart, paddingInlineEnd } = getComputedStyle(list);
      setWidth(
        list.clientWidth - Number.parseFloat(paddingInlineStart) - Number.parseFloat(paddingInlineEnd),
      );
    };
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(list);
    return () => observer.disconnect();
  }, [element]);
  return width;
}

/** How many elements of at least that width, in px, fill a row of the list. */
export const useColumns = (list: RefObject<HTMLElement | null>, width: number, gap: number): number =>
  Math.max(1, Math.floor((useWidthInside(list) + gap) / (width + gap)));
