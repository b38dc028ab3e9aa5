import { useMemo } from 'react';
import { useShopSettings } from '../../app/shop/shopSettings';
import { useBusinessType } from '../../app/shop/useBusinessType';
import { readWeighedBarcodeRules, type WeighedBarcodeRules } from './scaleLabel';

/** How the shop's scale labels read; undefined where it has none. */
export function useScaleRules(): WeighedBarcodeRules | undefined {
  const { features } = useBusinessType();
  const settings = useShopSettings();
  // As text, so that reading the settings again does not build the indexes anew.
  const rules = features.weighed_barcode && settings ? JSON.stringify(readWeighedBarcodeRules(settings)) : '';
  return useMemo(() => (rules ? (JSON.parse(rules) as WeighedBarcodeRules) : undefined), [rules]);
}
