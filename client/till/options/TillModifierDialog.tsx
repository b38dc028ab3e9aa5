import type { ComponentProps } from 'react';
import { ModifierDialog } from '../../options/ModifierDialog';
import { useScanGuard } from '../checkout/useScanGuard';

/** At the till a scanner may type into the dialog. */
export function TillModifierDialog(props: ComponentProps<typeof ModifierDialog>) {
  useScanGuard();
  return <ModifierDialog {...props} />;
}
