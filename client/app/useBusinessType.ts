import type { BusinessSettings } from '../../shared/businessSettings';
import { BUSINESS_TYPES, type BusinessType } from '../../shared/businessTypes';
import type { Features } from '../../shared/features';
import { api } from './api';
import { createLoadedStore, useStore } from './store';

export type { BusinessType, Features };

/** Before the shop's own switches are known, and for those that its server does not know. */
export const FEATURE_DEFAULTS: Features = {
  customers_credit: true,
  sales_channels: true,
  shifts_required: true,
  tables: false,
  manufacturing: false,
  weighed_barcode: false,
  expiry_tracking: false,
  stocktake: false,
  suppliers: false,
  promotions: false,
  subscriptions: false,
  central_warehouse: false,
  manager_app: false,
  digital_menu: false,
  kds: false,
  advanced_reports: false,
  waiter_app: true,
  owner_alerts: true,
  audit_log: true,
  ai_assistant: false,
  vat_return: true,
  staff_food_store: false,
  orders_log: true,
  online_till: false,
};

type PosBehavior = {
  /** A cart with items is emptied only by printing the order or by a manager. */
  cartLock: boolean;
  /** The till offers to print the order and keep it open. */
  printHold: boolean;
  /** Notes and free options print on the customer's receipt too. */
  receiptNotes: boolean;
  /** Opening the drawer by hand needs a manager. */
  drawerPin: boolean;
};

const POS_BEHAVIOR_DEFAULTS: PosBehavior = {
  cartLock: false,
  printHold: false,
  receiptNotes: false,
  drawerPin: false,
};

type ShopSettings = {
  businessType: BusinessType;
  features: Features;
  quickCheckout: boolean;
  behavior: PosBehavior;
};

const UNKNOWN: ShopSettings = {
  businessType: 'cafe',
  features: FEATURE_DEFAULTS,
  quickCheckout: false,
  behavior: POS_BEHAVIOR_DEFAULTS,
};

// Only a proper answer counts: a shop that could not be asked must not sell as a café without its locks.
export const shopSettings = createLoadedStore<ShopSettings>(async () => {
  const reply = await api.get<Partial<BusinessSettings> | null>('/api/business-settings', { within: 10_000 });
  return reply.ok && reply.data ? settingsOf(reply.data) : undefined;
});

function settingsOf(record: Partial<BusinessSettings>): ShopSettings {
  return {
    businessType: typeOf(record.business_type),
    features: { ...FEATURE_DEFAULTS, ...record.features_resolved },
    quickCheckout: Boolean(record.pos_quick_checkout),
    behavior: {
      cartLock: Boolean(record.pos_cart_lock),
      printHold: Boolean(record.pos_print_hold),
      receiptNotes: Boolean(record.receipt_show_notes),
      drawerPin: Boolean(record.drawer_requires_pin),
    },
  };
}

const typeOf = (value: unknown): BusinessType => BUSINESS_TYPES.find(type => type === value) ?? 'cafe';

/**
 * What screens need to know of the shop. While it is `loading` they see the defaults; `failed` says that the
 * server does not answer and is being asked again.
 */
export function useBusinessType() {
  const { value, failed } = useStore(shopSettings);
  return { ...(value ?? UNKNOWN), loading: value === undefined, failed: value === undefined && failed };
}

/** What has been read anew for another purpose, and says this too. */
export const takeShopSettings = (record: Partial<BusinessSettings>): void =>
  shopSettings.change(() => settingsOf(record));

/** The settings page calls these after it has saved, so that open screens follow. */
export function setBusinessTypeAndFeatures(type: string, features?: Partial<Features>): void {
  shopSettings.change(settings => ({
    ...settings,
    businessType: typeOf(type),
    features: features ? { ...FEATURE_DEFAULTS, ...features } : settings.features,
  }));
}

export function setQuickCheckout(quickCheckout: boolean): void {
  shopSettings.change(settings => ({ ...settings, quickCheckout }));
}

export function setPosBehavior(behavior: Partial<PosBehavior>): void {
  shopSettings.change(settings => ({ ...settings, behavior: { ...settings.behavior, ...behavior } }));
}
