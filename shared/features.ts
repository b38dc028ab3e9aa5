import { type BusinessType, normalizeBusinessType } from './businessTypes';
import { FEATURE_CATALOG, type FeatureKey } from './featureCatalog';
import { parseJson } from './json';

export type { FeatureKey } from './featureCatalog';

/** Every switch, on or off. */
export type Features = Record<FeatureKey, boolean>;

export const FEATURE_KEYS: readonly FeatureKey[] = FEATURE_CATALOG.map(feature => feature.key);

const presetOf = (type: BusinessType) =>
  Object.fromEntries(FEATURE_CATALOG.map(({ key, on }) => [key, on.includes(type)])) as Features;

export const FEATURE_PRESETS: Record<BusinessType, Features> = {
  supermarket: presetOf('supermarket'),
  cafe: presetOf('cafe'),
  restaurant: presetOf('restaurant'),
  fastfood: presetOf('fastfood'),
  retail: presetOf('retail'),
};

/** What the shop pinned itself; the other switches follow its business type. */
export function sanitizeFeatureOverrides(value: unknown): Partial<Features> {
  if (value === null || typeof value !== 'object') return {};
  const sent = value as Record<string, unknown>;
  return Object.fromEntries(
    FEATURE_KEYS.filter(key => typeof sent[key] === 'boolean').map(key => [key, sent[key]]),
  );
}

const parseFeatureOverrides = (json: unknown): Partial<Features> => sanitizeFeatureOverrides(parseJson(json));

export function resolveFeatures(businessType: unknown, featuresJson: unknown): Features {
  return { ...FEATURE_PRESETS[normalizeBusinessType(businessType)], ...parseFeatureOverrides(featuresJson) };
}
