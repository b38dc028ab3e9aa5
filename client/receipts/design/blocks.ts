import { phrase } from '../../i18n/language';

/** text stands where it is aligned, a row is a label with its value, and a section is laid out as a whole. */
type BlockKind = 'text' | 'row' | 'section';

/** The parts of a receipt that a device may arrange, in their usual order. Locked ones always print. */
export const RECEIPT_BLOCKS = {
  logo: { name: phrase('Logo|receipt'), kind: 'text' },
  businessName: { name: phrase('Shop name|receipt'), kind: 'text' },
  branch: { name: phrase('Branch|receipt'), kind: 'text' },
  address: { name: phrase('Address|receipt'), kind: 'text' },
  phone: { name: phrase('Phone|receipt'), kind: 'text' },
  sellerTin: { name: phrase('Tax number|receipt'), kind: 'text' },
  date: { name: phrase('Date and time|receipt'), kind: 'text' },
  orderRef: { name: phrase('Order number|receipt'), kind: 'row' },
  cashier: { name: phrase('Cashier|receipt'), kind: 'row' },
  customer: { name: phrase('Customer|receipt'), kind: 'row' },
  orderType: { name: phrase('Order type|receipt'), kind: 'row' },
  channel: { name: phrase('Sales channel|receipt'), kind: 'row' },
  table: { name: phrase('Table|receipt'), kind: 'row' },
  items: { name: phrase('Items|receipt'), kind: 'section', locked: true },
  totals: { name: phrase('Totals|receipt'), kind: 'section', locked: true },
  payment: { name: phrase('Payment and change|receipt'), kind: 'section' },
  subscription: { name: phrase('Subscription|receipt'), kind: 'section' },
  jofotara: { name: phrase('E-invoice (QR)|receipt'), kind: 'section', locked: true },
  footerText: { name: phrase('Thank-you message|receipt'), kind: 'text' },
  footerImage: { name: phrase('Footer image|receipt'), kind: 'text' },
} satisfies Record<string, { name: string; kind: BlockKind; locked?: true }>;

export type BlockId = keyof typeof RECEIPT_BLOCKS;
export const RECEIPT_BLOCK_ORDER = Object.keys(RECEIPT_BLOCKS) as BlockId[];

export const kindOf = (id: BlockId): BlockKind => RECEIPT_BLOCKS[id].kind;
export const isLocked = (id: BlockId): boolean => 'locked' in RECEIPT_BLOCKS[id];
