import type { ComponentProps } from 'react';
import { MoneyField } from '../../ui/NumberFields';

/** An amount of cash. The number pad stands beside it, so no keyboard comes up. */
export const CountField = ({ input, ...props }: ComponentProps<typeof MoneyField>) => (
  <MoneyField
    className="tv-amount"
    placeholder="0.000"
    {...props}
    input={{ 'data-osk': 'off', inputMode: 'none', ...input }}
  />
);
