import { isYmd } from '../../shared/days';
import { promoParseHm } from '../../shared/money/promotionClock';
import type { PromotionRequest } from '../../shared/money/promotions';
import type { PromotionRow } from '../db/rows';
import {
  readActive,
  readAmount,
  readChoice,
  readCode,
  readFields,
  readNumber,
  readSortOrder,
  readText,
  type Sent,
} from '../http/body';
import { httpError } from '../http/errors';

export type PromotionBody = Omit<PromotionRow, 'id' | 'created_at'>;

type Fields = Sent<PromotionRequest>;

/** The whole rule: what the body leaves out is stored as "no condition", never as it was before. */
export function normalizePromotion(body: unknown): PromotionBody {
  const fields = readFields<PromotionRequest>(body);
  const name = readText(fields.name, 80);
  if (name === '') throw httpError(400, 'Promotion name is required.');
  return {
    name,
    ...(fields.type === 'order_discount' ? readOrderDiscount(fields) : readBuyXGetY(fields)),
    ...readDates(fields),
    days_of_week: readWeekdays(fields.days_of_week),
    ...readHours(fields),
    channel_id: readText(fields.channel_id, 64),
    min_subtotal: readAmount(fields.min_subtotal),
    coupon_code: readCode(fields.coupon_code).toUpperCase().slice(0, 24),
    active: readActive(fields.active),
    priority: readSortOrder(fields.priority),
  };
}

function readBuyXGetY(fields: Fields) {
  const buy_product_id = readText(fields.buy_product_id);
  const get_product_id = readText(fields.get_product_id);
  if (!buy_product_id || !get_product_id) {
    throw httpError(400, 'Pick both the "buy" and the "get" product.');
  }
  const buy_qty = readNumber(fields.buy_qty);
  const get_qty = readNumber(fields.get_qty);
  if (!(buy_qty > 0) || !(get_qty > 0)) throw httpError(400, 'Buy and get quantities must be positive.');
  const discount_type = readChoice(fields.discount_type, ['free', 'percent', 'fixed']);
  const discount_value = discount_type === 'free' ? 0 : readDiscount(fields, discount_type);
  return {
    type: 'buy_x_get_y',
    buy_product_id,
    buy_qty,
    get_product_id,
    get_qty,
    discount_type,
    discount_value,
  };
}

function readOrderDiscount(fields: Fields) {
  const discount_type = readChoice(fields.discount_type, ['percent', 'fixed']);
  const discount_value = readDiscount(fields, discount_type);
  if (!(discount_value > 0)) throw httpError(400, 'An order discount needs a value above zero.');
  return {
    type: 'order_discount',
    buy_product_id: '',
    buy_qty: 1,
    get_product_id: '',
    get_qty: 1,
    discount_type,
    discount_value,
  };
}

function readDiscount({ discount_value }: Fields, type: string): number {
  const value = readAmount(discount_value);
  return type === 'percent' ? Math.min(value, 100) : value;
}

function readDates(fields: Fields) {
  const [starts_at, ends_at] = [fields.starts_at, fields.ends_at].map(value => {
    const date = readText(value);
    return isYmd(date) ? date : '';
  }) as [string, string];
  if (starts_at && ends_at && ends_at < starts_at) {
    throw httpError(400, 'The end date is before the start date.');
  }
  return { starts_at, ends_at };
}

function readWeekdays(value: unknown): string {
  const days = (Array.isArray(value) ? value : [value])
    .flatMap(sent => readText(sent).split(','))
    .map(day => day.trim())
    .filter(day => /^[0-6]$/.test(day));
  return [...new Set(days)].sort().join(',');
}

function readHours(fields: Fields) {
  const [start_time, end_time] = [fields.start_time, fields.end_time].map(value => {
    const time = readText(value);
    return promoParseHm(time) === null ? '' : time;
  }) as [string, string];
  if (start_time && promoParseHm(start_time) === promoParseHm(end_time)) {
    throw httpError(400, 'The start and end times are the same — leave both empty for all day.');
  }
  return { start_time, end_time };
}
