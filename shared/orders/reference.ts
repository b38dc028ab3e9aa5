/** The number under which receipts, kitchen tickets and screens name an order. */
export function formatOrderRef(orderSeq: unknown, orderId: unknown): string {
  if (typeof orderSeq === 'number' && orderSeq > 0) return String(orderSeq).padStart(4, '0');
  return (
    String(orderId ?? '')
      .slice(-6)
      .toUpperCase() || '------'
  );
}
