import { useShopSettings } from '../app/shop/shopSettings';

/** Whether orders to go stay open until they are handed over and paid. */
export const useOpenTypes = (): boolean => Boolean(useShopSettings()?.takeaway_delivery_open ?? 1);
