import type { BusinessSettings } from '../../../shared/businessSettings';
import { type Category, sortsDishes } from '../../../shared/categories';
import { api } from '../../app/api';
import { ownPrinters } from '../ownPrinters';
import { categoryPrinterMap, type DepartmentPrinters, departmentKey } from './departments';

export type KitchenRouting = {
  bindings: DepartmentPrinters;
  /** Those by which the kitchen goes, by `departmentKey`. */
  categories: Set<string>;
  /** Where the whole order is put together; '' for none. Only marks that ticket, and sends nothing there. */
  expoDevice: string;
  beep: boolean;
  /** What is sold as a delivery's fee is no dish. */
  feeProduct: string;
};

/** As it was last read, for an order that comes while it cannot be read. */
let lastKnown: KitchenRouting | null = null;

/** Read for each order, so that a printer that was just changed gets the next one. null when nobody knows it. */
export async function kitchenRouting(): Promise<KitchenRouting | null> {
  const routing = await loadKitchenRouting();
  if (routing) lastKnown = routing;
  return routing ?? lastKnown;
}

async function loadKitchenRouting(): Promise<KitchenRouting | null> {
  const [categories, settings] = await Promise.all([
    api.get<Category[]>('/api/categories', { within: 10_000 }),
    api.get<Partial<BusinessSettings> | undefined>('/api/business-settings', { within: 10_000 }),
  ]);
  if (!categories.ok || !Array.isArray(categories.data)) return null;
  const { expo_printer_name, kitchen_beep, delivery_fee_product_id }: Partial<BusinessSettings> = {
    ...(settings.ok && settings.data),
    ...ownPrinters(),
  };
  return {
    bindings: categoryPrinterMap(categories.data),
    categories: new Set(categories.data.filter(sortsDishes).map(({ name }) => departmentKey(name))),
    expoDevice: expo_printer_name?.trim() ?? '',
    beep: Boolean(kitchen_beep ?? true),
    feeProduct: delivery_fee_product_id?.trim() ?? '',
  };
}
