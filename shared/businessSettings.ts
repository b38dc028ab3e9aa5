import type { Features } from './features';

export type ShiftPolicy =
  | 'blind_shift_close'
  | 'blind_close_print_report'
  | 'end_day_requires_pin'
  | 'shift_handover_drop'
  | 'logout_on_shift_close';
export type BehaviorFlag = 'pos_cart_lock' | 'pos_print_hold' | 'receipt_show_notes' | 'drawer_requires_pin';

type Flag =
  | ShiftPolicy
  | BehaviorFlag
  | 'pos_quick_checkout'
  | 'modifiers_enabled'
  | 'tax_enabled'
  | 'sale_prices_include_tax'
  | 'service_charge_enabled'
  | 'takeaway_delivery_open'
  | 'jofotara_enabled';

type Figure =
  | 'tax_rate'
  | 'service_charge_rate'
  | 'delivery_fee_default'
  | 'max_discount_percent'
  | 'weighed_barcode_code_digits'
  | 'weighed_barcode_divisor';

type Text =
  | `business_${'name' | 'address' | 'phone' | 'type'}`
  | `receipt_${'footer_text' | 'footer_image' | 'logo_size' | 'text_size' | 'font'}`
  | `weighed_barcode_${'prefix' | 'mode'}`
  | `jofotara_${'client_id' | 'income_sequence' | 'seller_tin' | 'seller_name' | 'invoice_type' | 'env'}`
  | 'logo_data_url'
  | 'tax_name'
  | 'service_charge_name'
  | 'delivery_fee_product_id';

/** What the settings page reads of `GET /api/business-settings`. */
export type BusinessSettings = Record<Flag, 0 | 1 | null> &
  Record<Figure, number | null> &
  Record<Text, string | null> & {
    /** The key itself never leaves the server. */
    jofotara_secret_key_set: boolean;
    features_resolved: Features;
  };
