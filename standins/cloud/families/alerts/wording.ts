import { r3 } from '../../../../shared/money/fils';
import { onShopClock } from '../../../../shared/shopClock';

export const dinars = (amount: number): string => `${r3(amount).toFixed(3)} دينار`;

/** 18:09 on the shop's clock. */
export const clockTime = (time: string): string => onShopClock(new Date(time)).toISOString().slice(11, 16);

export const linesOf = (...lines: (string | false)[]): string => lines.filter(Boolean).join('\n');
