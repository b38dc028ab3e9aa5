import { useRef } from 'react';
import { CardMenu } from './CardMenu';
import { RingUpProvider } from './RingUpProvider';
import { ScanMenu } from './ScanMenu';
import { useWidthInside } from './useColumns';
import { useMenuChoices } from './useMenuChoices';

/** Where the cashier finds what the customer wants: by picture, by name or by barcode. */
export function ProductPanel() {
  const panel = useRef<HTMLElement>(null);
  const choices = useMenuChoices(useWidthInside(panel));
  return (
    <section ref={panel} className="tv-till-menu">
      <RingUpProvider>
        {choices.scanning ? <ScanMenu choices={choices} /> : <CardMenu choices={choices} />}
      </RingUpProvider>
    </section>
  );
}
