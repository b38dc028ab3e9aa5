import { useRef } from 'react';
import { useBusinessType } from '../../app/shop/useBusinessType';
import { CardMenu } from './CardMenu';
import { RingUpProvider } from './RingUpProvider';
import { ScanMenu } from './ScanMenu';
import { useWidthInside } from './useColumns';
import { useMenuChoices } from './useMenuChoices';

/** Where the cashier finds what the customer wants: by picture, by name or by barcode. */
export function ProductPanel() {
  const panel = useRef<HTMLElement>(null);
  const { businessType } = useBusinessType();
  const choices = useMenuChoices(businessType, useWidthInside(panel));
  return (
    <section ref={panel} className="tv-till-menu">
      <RingUpProvider>
        {choices.scanning ? (
          <ScanMenu choices={choices} supermarket={businessType === 'supermarket'} />
        ) : (
          <CardMenu choices={choices} />
        )}
      </RingUpProvider>
    </section>
  );
}
