/** In the place of the proof that the national billing system has the sale: in test mode nothing was sent to it. */
export const TEST_INVOICE = { ar: 'اختبار: ليست فاتورة ضريبية', en: 'Test: not a tax invoice' };
