import { describePaymentMethod, type PaymentMethod, type PaymentPart } from '../../shared/orders/payments';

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
