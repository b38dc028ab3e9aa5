import { describePaymentMethod, type PaymentMethod, type PaymentPart } from '../../shared/orders/payments';
import { desktopBridge } from '../app/desktop';
import { tillSettings } from './settings';

export type DrawerResult = { success: boolean; reason?: string };

/** The drawer hangs on the receipt printer. */
export async function openDrawer(): Promise<DrawerResult> {
  const bridge = desktopBridge();
  try {
    const chosen = tillSettings.get().value?.receipt_printer_name;
    const printer = chosen || (await bridge?.listPrinters?.())?.find(({ isDefault }) => isDefault)?.name;
    return (await bridge?.openCashDrawer?.(printer ?? '')) ?? { success: false };
  } catch {
    return { success: false, reason: 'threw' };
  }
}

/** Whatever is handed over at the counter, also a card's slip. What somebody owes opens nothing. */
export function paidWithDrawerMethod(
  { method, parts }: { method: string; parts?: PaymentPart[] },
  methods: PaymentMethod[],
): boolean {
  const names = parts ? parts.map(part => part.method) : [method];
  return names.some(name => {
    const described = describePaymentMethod(name, methods);
    return described !== null && described.kind !== 'receivable';
  });
}
