/** text stands where it is aligned, a row is a label with its value, and a section is laid out as a whole. */
type BlockKind = 'text' | 'row' | 'section';

/** The parts of a receipt that a device may arrange, in their usual order. Locked ones always print. */
export const RECEIPT_BLOCKS = {
  logo: { name: 'الشعار', kind: 'text' },
  businessName: { name: 'اسم المحل', kind: 'text' },
  branch: { name: 'الفرع', kind: 'text' },
  address: { name: 'العنوان', kind: 'text' },
  phone: { name: 'الهاتف', kind: 'text' },
  sellerTin: { name: 'الرقم الضريبي', kind: 'text' },
  date: { name: 'التاريخ والوقت', kind: 'text' },
  orderRef: { name: 'رقم الطلب', kind: 'row' },
  cashier: { name: 'اسم الكاشير', kind: 'row' },
  customer: { name: 'بيانات الزبون', kind: 'row' },
  orderType: { name: 'نوع الطلب', kind: 'row' },
  channel: { name: 'قناة البيع', kind: 'row' },
  table: { name: 'الطاولة', kind: 'row' },
  items: { name: 'الأصناف', kind: 'section', locked: true },
  totals: { name: 'المجاميع', kind: 'section', locked: true },
  payment: { name: 'طريقة الدفع والباقي', kind: 'section' },
  subscription: { name: 'الاشتراك', kind: 'section' },
  jofotara: { name: 'الفوترة الوطنية (QR)', kind: 'section', locked: true },
  footerText: { name: 'رسالة الشكر', kind: 'text' },
  footerImage: { name: 'صورة التذييل', kind: 'text' },
} satisfies Record<string, { name: string; kind: BlockKind; locked?: true }>;

export type BlockId = keyof typeof RECEIPT_BLOCKS;
export const RECEIPT_BLOCK_ORDER = Object.keys(RECEIPT_BLOCKS) as BlockId[];

export const kindOf = (id: BlockId): BlockKind => RECEIPT_BLOCKS[id].kind;
export const isLocked = (id: BlockId): boolean => 'locked' in RECEIPT_BLOCKS[id];
