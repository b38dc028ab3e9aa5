import type { TaxAndServicePolicy } from '../../shared/money/branchPolicy';
import { api } from '../app/api';
import { createLoadedStore, useStore } from '../app/store';
import type { SettingsRecord } from '../app/useBusinessType';
import type { ReceiptSettings } from '../receipts/shopOnReceipt';

/** What the till reads of the shop's settings. A field that a screen needs joins here. */
export type TillSettings = TaxAndServicePolicy &
  ReceiptSettings &
  SettingsRecord & {
    sale_prices_include_tax?: number;
    modifiers_enabled?: number;
    takeaway_delivery_open?: number | null;
    loyalty_enabled?: number;
    loyalty_earn_rate?: number;
    loyalty_point_value?: number;
    loyalty_min_redeem?: number;
    loyalty_max_redeem_pct?: number;
    pos_menu_order?: string;
    pos_menu_order_local?: string;
    pos_quick_categories?: string;
    receipt_printer_name?: string;
    max_discount_percent?: number | null;
    delivery_fee_product_id?: string;
    delivery_fee_default?: number;
    table_timer_yellow_min?: number;
    table_timer_red_min?: number;
    auto_open_drawer?: number;
    weighed_barcode_prefix?: string;
    weighed_barcode_code_digits?: number;
    weighed_barcode_mode?: string;
    weighed_barcode_divisor?: number;
  };

/** Read once for the whole till, and again with everything that other devices change. A read that fails leaves the last one in force. */
export const tillSettings = createLoadedStore<TillSettings>(async () => {
  const reply = await api.get<TillSettings | null>('/api/business-settings', { within: 10_000 });
  return reply.ok && reply.data ? reply.data : undefined;
});

/** Missing until the first answer. */
export const useTillSettings = (): TillSettings | undefined => useStore(tillSettings).value;

/** Whether orders to go stay open until they are handed over and paid. */
export const useOpenTypes = (): boolean => Boolean(useTillSettings()?.takeaway_delivery_open ?? 1);
