import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { CardMenu } from './CardMenu';
import { RingUpProvider } from './RingUpProvider';
import { ScanMenu } from './ScanMenu';
import { useMenuChoices } from './useMenuChoices';

/** Where the cashier finds what the customer wants: by picture, by name or by barcode. */
export function ProductPanel() {
  const panel = useRef<HTMLElement>(null);
  const choices = useMenuChoices(useObservedWidth(panel));
  return (
    <section ref={panel} className="tv-till-menu">
      <RingUpProvider>
        {choices.scanning ? <ScanMenu choices={choices} /> : <CardMenu choices={choices} />}
      </RingUpProvider>
    </section>
  );
}

/** The width of an element in steps of 8 px, so that a panel being resized draws itself anew only at the steps. */
function useObservedWidth(element: RefObject<HTMLElement | null>): number {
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
