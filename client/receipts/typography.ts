import type { ShopOnReceipt } from './receiptData';

type LogoSize = NonNullable<ShopOnReceipt['logoSize']>;
type TextSize = NonNullable<ShopOnReceipt['textSize']>;

/** The largest a logo gets, in millimetres; its proportions stay. */
export const RECEIPT_LOGO_BOXES: Record<LogoSize, { width: number; height: number }> = {
  small: { width: 28, height: 14 },
  medium: { width: 40, height: 22 },
  large: { width: 54, height: 34 },
};

/** The base size that every other size is a part of: on the screen, and on paper. */
export const RECEIPT_TEXT_PX: Record<TextSize, number> = { small: 13, normal: 14, large: 16 };
export const RECEIPT_TEXT_PT: Record<TextSize, number> = { small: 10, normal: 11, large: 12.5 };
