import type { Features } from '../../../shared/features';
import { type ShopSettings, shopSettings } from './shopSettings';
import { BEHAVIOR, type PosBehavior, showKindOfShop } from './useBusinessType';

/* The settings page calls these after it has saved, so that open screens follow at once. */

export const setBusinessTypeAndFeatures = (type: string, features?: Features): void =>
  show({ business_type: type, ...(features && { features_resolved: features }) });

export const setQuickCheckout = (on: boolean): void => show({ pos_quick_checkout: on ? 1 : 0 });

export function setPosBehavior(behavior: Partial<PosBehavior>): void {
  const changes = Object.entries(behavior).map(([name, on]) => [
    BEHAVIOR[name as keyof PosBehavior],
    on ? 1 : 0,
  ]);
  show(Object.fromEntries(changes));
}

function show(changes: ShopSettings): void {
  shopSettings.change(settings => ({ ...settings, ...changes }));
  showKindOfShop();
}
