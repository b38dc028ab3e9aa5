import { phrase } from '../../i18n/language';
import type { BlockId } from '../../receipts/design/blocks';

/** What the designer of receipts calls their parts; for `t(…)`. */
export const BLOCK_NAMES: Record<BlockId, string> = {
  logo: phrase('Logo|receipt'),
  businessName: phrase('Shop name|receipt'),
  branch: phrase('Branch|receipt'),
  address: phrase('Address|receipt'),
  phone: phrase('Phone|receipt'),
  sellerTin: phrase('Tax number|receipt'),
  date: phrase('Date and time|receipt'),
  orderRef: phrase('Order number|receipt'),
  cashier: phrase('Cashier|receipt'),
  customer: phrase('Customer|receipt'),
  orderType: phrase('Order type|receipt'),
  channel: phrase('Sales channel|receipt'),
  table: phrase('Table|receipt'),
  items: phrase('Items|receipt'),
  totals: phrase('Totals|receipt'),
  payment: phrase('Payment and change|receipt'),
  subscription: phrase('Subscription|receipt'),
  jofotara: phrase('E-invoice (QR)|receipt'),
  footerText: phrase('Thank-you message|receipt'),
  footerImage: phrase('Footer image|receipt'),
};
