import { type RefObject, useLayoutEffect, useState } from 'react';

/** The width of an element in steps of 8 px, so that a panel being resized draws itself anew only at the steps. */
export function useObservedWidth(element: RefObject<HTMLElement | null>): number {
  const [width, setWidth] = useState(0);
  useLayoutEffect(() => {
    const panel = element.current;
    if (!panel) return;
    const measure = () => setWidth(Math.round(panel.getBoundingClientRect().width / 8) * 8);
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(panel);
    return () => observer.disconnect();
  }, [element]);
  return width;
}
