import { memo, useMemo, useState } from 'react';
import { useBodyClass } from '../ui/density';
import { Header } from './header/Header';
import { HeaderSlotContext } from './header/layout';
import { CartPanel } from './panel/CartPanel';
import { UndoRemoveToast } from './panel/UndoRemoveToast';
import { ProductPanel } from './products/ProductPanel';
import { ShiftDialogs } from './shift/ShiftDialogs';

/** The cashier's screen: what there is to sell beside what is being sold. */
export const TillPage = memo(function TillPage() {
  useBodyClass('tv-selling');
  const [slot, setSlot] = useState<HTMLElement | null>(null);
  const header = useMemo(() => ({ slot, setSlot }), [slot]);
  return (
    <HeaderSlotContext value={header}>
      <div className="tv-till">
        <Header />
        <main className="tv-till-row">
          <ProductPanel />
          <CartPanel />
        </main>
        <UndoRemoveToast />
        <ShiftDialogs />
      </div>
    </HeaderSlotContext>
  );
});
