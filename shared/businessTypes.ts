export const BUSINESS_TYPES = ['cafe', 'supermarket', 'restaurant', 'fastfood', 'retail'] as const;

export type BusinessType = (typeof BUSINESS_TYPES)[number];

const BUSINESS_TYPE_ALIASES = { coffee: 'cafe', grocery: 'supermarket' } as const;

const meanings = new Map<unknown, BusinessType>([
  ...BUSINESS_TYPES.map(type => [type, type] as const),
  ...Object.entries(BUSINESS_TYPE_ALIASES),
]);

/** Whatever is stored or sent, as one of the five types. */
export const normalizeBusinessType = (value: unknown): BusinessType => meanings.get(value) ?? 'cafe';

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
