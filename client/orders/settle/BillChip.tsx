import { Check } from 'lucide-react';
import type { ReactNode } from 'react';
import { Num } from '../../ui/Figures';
import { Icon } from '../../ui/Icon';

/** Each guest's bill has a colour of its own. */
export const billHue = (bill: number, billCount: number) => ({
  '--hue': Math.round((bill * 360) / billCount),
});

type Props = { bill: number; of: number; paid?: boolean; units?: number; children?: ReactNode };

export function BillChip({ bill, of, paid, units, children }: Props) {
  return (
    <b className="tv-billchip" style={billHue(bill, of)}>
      {children ?? <Num>{units ? `${bill + 1} ×${units}` : bill + 1}</Num>}
      {paid && <Icon of={Check} size="sm" />}
    </b>
  );
}
