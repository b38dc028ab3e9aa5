/** text stands where it is aligned, a row is a label with its value, and a section is laid out as a whole. */
type BlockKind = 'text' | 'row' | 'section';

/** The parts of a receipt that a device may arrange, in their usual order. Locked ones always print. */
export const RECEIPT_BLOCKS = {
  logo: { kind: 'text' },
  businessName: { kind: 'text' },
  branch: { kind: 'text' },
  address: { kind: 'text' },
  phone: { kind: 'text' },
  sellerTin: { kind: 'text' },
  date: { kind: 'text' },
  orderRef: { kind: 'row' },
  cashier: { kind: 'row' },
  customer: { kind: 'row' },
  orderType: { kind: 'row' },
  channel: { kind: 'row' },
  table: { kind: 'row' },
  items: { kind: 'section', locked: true },
  totals: { kind: 'section', locked: true },
  payment: { kind: 'section' },
  subscription: { kind: 'section' },
  jofotara: { kind: 'section', locked: true },
  footerText: { kind: 'text' },
  footerImage: { kind: 'text' },
} satisfies Record<string, { kind: BlockKind; locked?: true }>;

export type BlockId = keyof typeof RECEIPT_BLOCKS;
export const RECEIPT_BLOCK_ORDER = Object.keys(RECEIPT_BLOCKS) as BlockId[];

export const kindOf = (id: BlockId): BlockKind => RECEIPT_BLOCKS[id].kind;
export const isLocked = (id: BlockId): boolean => 'locked' in RECEIPT_BLOCKS[id];
