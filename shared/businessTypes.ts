export const BUSINESS_TYPES = ['cafe', 'supermarket', 'restaurant', 'fastfood', 'retail'] as const;

export type BusinessType = (typeof BUSINESS_TYPES)[number];

const BUSINESS_TYPE_ALIASES = { coffee: 'cafe', grocery: 'supermarket' } as const;

const meanings = new Map<unknown, BusinessType>([
  ...BUSINESS_TYPES.map(type => [type, type] as const),
  ...Object.entries(BUSINESS_TYPE_ALIASES),
]);

/** Whatever is stored or sent, as one of the five types. */
export const normalizeBusinessType = (value: unknown): BusinessType => meanings.get(value) ?? 'cafe';

/** Goods go over the counter as they are: there is no kitchen, and nobody eats in. */
export const sellsGoods = (type: BusinessType): boolean => type === 'supermarket' || type === 'retail';

/** What the shop calls its own counter, the sales channel of those who walk in. */
export function defaultChannelName(businessType: unknown): string {
  switch (normalizeBusinessType(businessType)) {
    case 'restaurant':
    case 'fastfood':
      return 'المطعم';
    case 'cafe':
      return 'الكافيه';
    default:
      return 'المحل';
  }
}
